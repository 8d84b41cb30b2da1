#include "engine/device/Preferences.h"

#include "engine/base/Log.h"
#include "engine/base/Static.h"
#include "engine/device/Folder.h"
#include "engine/object/Repeating.h"
#include "engine/object/Waiting.h"
#include "engine/value/Convert.h"
#include "engine/value/Json.h"
#include "engine/value/ValueMap.h"

#include <cstdlib>
#include <functional>
#include <set>

namespace engine {

namespace {

constexpr const char *file = "preferences.json";
constexpr float secondsUntilNextTry = 10;

struct State {
    ValueMap values;
    std::set<std::string, std::less<>> changed; // since the last save
    std::set<std::string, std::less<>> saved;   // by it
    Folder::Writing writing;                    // of the last save
    bool isLoaded = false;
    bool isSaving = false;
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
        // A change in the very last frame counts too, and one that the disk has refused.
        [[maybe_unused]] static const int once = std::atexit(Preferences::save);
        every(secondsUntilNextTry, nobody, [] {
            Preferences::save();
            return true;
        });
    }
    return state->values;
}

void noteChange(std::string_view name) {
    state->changed.emplace(name);
    // Several changes at once are written once.
    if (!std::exchange(state->isSaving, true))
        nextFrame(Preferences::save);
}

void change(std::string_view name, Value value) {
    if (value == values()[name])
        return;
    values().set(name, std::move(value));
    noteChange(name);
}

// What another window of the game has changed stays in the file; this one goes on with its own until it ends.
std::string withChanges(const std::optional<std::string> &text) {
    if (!state->writing)
        state->changed.merge(state->saved);
    const Value there = json::decode(text.value_or(""));
    ValueMap merged = there.isMap() ? there.map() : state->values;
    for (const std::string &name : state->changed)
        if (const Value value = values()[name]; value.isNone())
            merged.remove(name);
        else
            merged.set(name, value);
    return json::encode(merged);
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
    if (values().remove(name))
        noteChange(name);
}

// While the disk takes nothing, or another window has the file, the changes wait for the next try.
void Preferences::save() {
    state->isSaving = false;
    if (state->changed.empty() && state->writing)
        return;
    if (const auto writing = Folder::persistent().update(file, withChanges)) {
        state->writing = writing;
        state->saved = std::exchange(state->changed, {});
    }
}

} // namespace engine
