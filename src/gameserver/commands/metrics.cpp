// What the game's A/B tests measure of each player.
#include "engine/value/Convert.h"
#include "gameserver/commands/Command.h"
#include "gameserver/commands/Handlers.h"
#include "gameserver/rules/Condition.h"

#include <algorithm>
#include <ranges>

namespace gameserver {

using engine::Value;

// "0.17,2.19": the metric 17 goes into the player's first place for metrics, the metric 19 into the third.
static void noteMetrics(Command &command) {
    constexpr int mostMetrics = 100; // of one test; each is a column of the player's row
    const std::string_view data = command.text("data");
    Command::require(std::ranges::count(data, ',') < mostMetrics, "broken form: data");
    for (const auto part : std::views::split(data, ',')) {
        const std::string_view entry(part.begin(), part.end());
        const std::size_t dot = entry.find('.');
        const auto place = engine::convert::parseInteger(entry.substr(0, dot));
        Command::require(place && *place >= 0 && *place < mostMetrics && dot != entry.npos, "broken form: data");
        const Value metric = command.tables.rows("bucket_test_metrics")[entry.substr(dot + 1)];
        Command::require(metric.isMap(), "no such metric");
        const Condition measured(metric["ml"]);
        command.personal().set("bt_m" + std::to_string(*place),
                               metric["type"].text() == "Goal" ? measured.isMet(command) : measured.progress(command));
    }
}

static const Handlers handlers{{"BucketTestingUpdate", noteMetrics}};

} // namespace gameserver
