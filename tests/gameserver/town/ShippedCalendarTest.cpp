// The calendar that comes with the game never runs out.
#include "engine/device/Folder.h"
#include "gameserver/rules/Tables.h"
#include "gameserver/town/Calendar.h"
#include "tests/support/EngineTest.h"

#include <algorithm>
#include <map>

using namespace gameserver;

namespace {

// Reads the tables from the game's own resources and walks through them hour by hour, so a change
// to the calendar, the events or their themes can make these tests fail.
class ShippedCalendarTest : public EngineTest {
protected:
    static constexpr std::int64_t hour = 60 * 60, day = 24 * hour;

    engine::Value ofType(const gameserver::Run &run, std::string_view column) const {
        return tables.cell("events", int(run.type), column);
    }
    // Empty for an event without a page in the events dialog.
    std::string panelOf(const gameserver::Run &run) const {
        // A run's own theme goes before the default theme of its type.
        const std::int64_t theme = run.theme > 0 ? run.theme : ofType(run, "default_theme").integer();
        return ofType(run, "active_display").integer() == 1
                   ? std::string(tables.cell("event_themes", theme, "event_panel").text())
                   : "";
    }
    // The middle of each hour, over the seasonal events of two winters and a leap day.
    static std::vector<std::int64_t> moments() {
        std::vector<std::int64_t> all;
        // Half past the hour keeps clear of runs that change on the full hour.
        for (std::int64_t time = readMoment("2026-12-01T00:30"); time < readMoment("2028-03-15"); time += hour)
            all.push_back(time);
        return all;
    }

    // Must stay before the calendar, which is built from it: members are initialized in the order
    // of their declaration.
    const Tables tables{engine::Folder(engine::Folder::resources().path("gameserver")), "ws://host"};
    const Calendar calendar{tables};
};

TEST_F(ShippedCalendarTest, APuzzleAndTwoEventsWithAPanelAlwaysRunAndOneIsAnnounced) {
    const auto hasPanel = [&](const gameserver::Run &run) { return !panelOf(run).empty(); };
    for (const std::int64_t now : moments()) {
        const auto isAnnounced = [&](const gameserver::Run &run) {
            // A coming run is announced once its start is less than promo_time seconds away.
            return hasPanel(run) && run.start - now < ofType(run, "promo_time").integer();
        };
        ASSERT_TRUE(calendar.running(::EventType::Puzzle, now)) << now;
        ASSERT_GE(std::ranges::count_if(calendar.running(now), hasPanel), 2) << now;
        ASSERT_TRUE(std::ranges::any_of(calendar.coming(now), isAnnounced)) << now;
    }
}

TEST_F(ShippedCalendarTest, EveryKindOfPanelComesRoundWithinTwoWeeks) {
    std::map<std::string, std::int64_t> lastSeen;
    // Starts each default panel as seen at the first moment. One that never runs is then found
    // after 14 days instead of being missing from the map.
    for (const auto [id, type] : tables.rows("events"))
        if (const std::string panel = panelOf({.type = ::EventType::Id(type["id"].integer())}); !panel.empty())
            lastSeen[panel] = moments().front();
    for (const std::int64_t now : moments()) {
        // A run with a theme of its own can add a panel here, which from then on has to come round
        // as well.
        for (const gameserver::Run &run : calendar.running(now))
            if (!panelOf(run).empty())
                lastSeen[panelOf(run)] = now;
        // Checked after the update, so a panel that is running now has a gap of 0.
        for (const auto &[panel, time] : lastSeen)
            ASSERT_LT(now - time, 14 * day) << panel << " at " << now;
    }
}

} // namespace
