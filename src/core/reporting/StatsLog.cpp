/*
 * Collects the names of statistics that the settings allow, and hands them over as one JSON list
 * that is emptied in the same step. Repeats are kept, so the receiver can count them.
 */
#include "core/reporting/StatsLog.h"

#include "core/config/Settings.h"
#include "engine/base/Static.h"
#include "engine/value/Json.h"
#include "engine/value/ValueList.h"

#include <algorithm>
#include <optional>

using namespace engine;

namespace {

struct State {
    ValueList stats;
    std::optional<ValueList> wanted; // names, as the settings had them at the first statistic
};
Static<State> state;

} // namespace

void StatsLog::Log(std::string_view statName) {
    // Until the settings hold a list, names are dropped and the next call asks again. Once read,
    // the list stays, even an empty one, which then lets nothing through.
    if (!state->wanted) {
        const Value names = Helpers::settingJson("client_stats_allowed")["Stat"];
        if (!names.isList())
            return; // perhaps the settings are still to come
        state->wanted = names.list();
    }
    if (std::ranges::any_of(*state->wanted, [&](const Value &name) { return name.text() == statName; }))
        state->stats.add(statName);
}

bool StatsLog::HasPendingStats() {
    return !state->stats.empty();
}

std::string StatsLog::PopEvents() {
    return json::encode(std::exchange(state->stats, ValueList()));
}
