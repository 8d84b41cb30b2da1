/*
 * Queues named events in shared state until a command to the server takes them all at once.
 * Helpers::BigDataLog checks kind and name against the settings and hands what passes to
 * BigData::Log, which filters nothing itself. PopEvents returns the queue as JSON and empties it
 * in the same step, so its caller then holds the only copy.
 */
#include "core/reporting/BigData.h"

#include "core/config/Config.h"
#include "core/config/Settings.h"
#include "core/reporting/Logging.h"
#include "engine/base/Static.h"
#include "engine/value/Enum.h"
#include "engine/value/Json.h"
#include "engine/value/ValueList.h"
#include "server/commands/catalogue/SessionCommands.h"

#include <map>

using namespace engine;

namespace {

struct State {
    ValueList events;
    std::map<BigData::Log_type, ValueList> wanted; // names, as the settings had them at the first event of a kind
};
Static<State> state;

// The names of a kind are read once and kept, so later changes of the settings have no effect on
// it. Until there is a list, events are dropped and the next one asks again.
bool isWanted(BigData::Log_type kind, std::string_view eventType) {
    if (kind == BigData::Log_type::Modals)
        return false;
    auto found = state->wanted.find(kind);
    if (found == state->wanted.end()) {
        const Value names = Helpers::settingJson("BigData_logs")[enumName(kind)];
        if (!names.isList())
            return false; // perhaps the settings are still to come
        found = state->wanted.emplace(kind, names.list()).first;
    }
    return std::ranges::any_of(found->second, [&](const Value &name) { return name.text() == eventType; });
}

} // namespace

void BigData::Log(std::string_view eventType, const Value &data) {
    // The data becomes text here and is encoded again with the whole list, so the receiver has to
    // decode it twice.
    state->events.add(ValueMap{{"_type", eventType}, {"data", data.isNone() ? "{}" : json::encode(data)}});
    if (ServerRequest::Queue().empty())
        ServerBase::EmptyRequest();
}

bool BigData::HasPendingEvents() {
    return !state->events.empty();
}

std::string BigData::PopEvents() {
    return json::encode(std::exchange(state->events, ValueList()));
}

// The settings know the event without its suffix: "spin" with "start" is looked up as "spin" but
// queued as "spin_start".
void Helpers::BigDataLog(BigData::Log_type kind, std::string_view eventType, std::string_view suffix, ValueMap data) {
    const auto hardware = Config::HardwarePlatform();
    if (hardware == HardwarePlatform::Editor || !isWanted(kind, eventType))
        return;
    data.set("distro", enumName(hardware));
    data.set("build", Config::FullVersion());
    Log(std::string(eventType) + " " + std::string(suffix));
    BigData::Log(std::string(eventType) + "_" + std::string(suffix), data);
}
