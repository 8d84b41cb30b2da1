#include "engine/device/Preferences.h"

#include "engine/base/Log.h"
#include "engine/base/Static.h"
#include "engine/device/Folder.h"
#include "engine/object/Waiting.h"
#include "engine/value/Convert.h"
#include "engine/value/Json.h"
#include "engine/value/ValueMap.h"

#include <cstdlib>

namespace engine {

namespace {

constexpr const char *file = "preferences.json";

struct State {
    ValueMap values;
    bool isLoaded = false;
    bool hasChanged = false;
};
Static<State> state;

ValueMap read() {
    const auto text = Folder::persistent().read(file);
    if (!text)
        return {};
    const Value values = json::decode(*text);
    if (values.isMap())
        return values.map();
    log::error("the preferences are damaged; they are kept as preferences.damaged and begin anew");
    Folder::persistent().write("preferences.damaged", *text);
    return {};
}

ValueMap &values() {
    if (!state->isLoaded) {
        state->values = read();
        state->isLoaded = true;
        // A change in the very last frame counts too.
        [[maybe_unused]] static const int once = std::atexit(Preferences::save);
    }
    return state->values;
}

void change(std::string_view name, Value value) {
    if (value == values()[name])
        return;
    values().set(name, std::move(value));
    // Several changes at once are written once.
    if (!std::exchange(state->hasChanged, true))
        nextFrame(Preferences::save);
}

} // namespace

bool Preferences::has(std::string_view name) {
    return values().has(name);
}

int Preferences::integer(std::string_view name, int otherwise) {
    const Value value = values()[name];
    return value.isNumber() ? convert::toInt32(value) : otherwise;
}

float Preferences::number(std::string_view name, float otherwise) {
    const Value value = values()[name];
    return value.isNumber() ? float(value.number()) : otherwise;
}

std::string Preferences::text(std::string_view name, std::string_view otherwise) {
    const Value value = values()[name];
    return std::string(value.isText() ? value.text() : otherwise);
}

void Preferences::set(std::string_view name, int value) {
    change(name, std::int64_t(value));
}
void Preferences::set(std::string_view name, float value) {
    change(name, double(value));
}
void Preferences::set(std::string_view name, std::string_view value) {
    change(name, value);
}

void Preferences::remove(std::string_view name) {
    if (values().remove(name) && !std::exchange(state->hasChanged, true))
        nextFrame(save);
}

void Preferences::save() {
    if (std::exchange(state->hasChanged, false))
        Folder::persistent().write(file, json::encode(state->values));
}

} // namespace engine
