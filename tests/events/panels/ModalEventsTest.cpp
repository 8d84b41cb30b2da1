// The lobby's banner and the events dialog, with the game's own server and calendar.
#include "events/panels/ModalEvents.h"

#include "data/tables/TypeSelect.h"
#include "engine/object/Scene.h"
#include "events/banners/EventLook.h"
#include "events/leaderboards/ChickletLeaderboardEvent.h"
#include "events/panels/EventPanel.h"
#include "server/bundles/AssetBundleLoader.h"
#include "tests/support/StagedGameTest.h"

using namespace engine;

namespace {

constexpr int roundUp = 101;  // from Monday to Friday
constexpr int shootOut = 102; // from Friday to Sunday

// Enters the lobby at a chosen minute, mostly just before an event begins or ends, so that a short
// skip crosses the boundary.
class ModalEventsTest : public StagedGameTest {
protected:
    void enterLobby(const std::string &time, const std::string &player = "regular") {
        perform("options --template contexts/contextMain --player " + player + " --time " + time +
                "; until buttonPlay");
    }
    // Finds the event by the id of its type, since the event's own id comes from the calendar; a
    // missing one fails the test by throwing.
    static EventSync::EventRef eventOf(int type) {
        for (const auto &event : EventLook::KnownEvents())
            if (event->type()->id() == type)
                return event;
        throw std::runtime_error("no such event");
    }
    // Needs an open dialog. The panel is looked up anew on each call, so it follows every turn of
    // the page.
    static Ref<EventPanel> panel() { return Scene::first<ModalEvents>()->panelInFront()->component<EventPanel>(); }
    static void clubsAskForLevel(int level) {
        const std::string name = "alliance_join_req_ml";
        const std::string condition = R"([{"type": "cell", "rowSet": "users", "rowKey": "", "column": "level",
            "operator": ">=", "target": )" +
                                      std::to_string(level) + "}]";
        // Takes over the id of a setting that already has this name, so that a second call changes
        // the condition instead of adding a rival row.
        const auto known = TypeSelect::Select("settings")->where("name", "=", name)->first();
        const int id = known ? known->id() : 99999;
        TypeSelect::append("settings",
                           {{std::to_string(id), ValueMap{{"id", id}, {"name", name}, {"value", condition}}}});
    }
    // Waits for a fresh appearance: words already on the banner first get 2 seconds to leave, then
    // 15 to come back. The first result is ignored, because a banner with a single event may keep
    // its words.
    bool bannerComesTo(std::string_view words) {
        Driver &driver = stage.driver();
        driver.stepUntil([&] { return !driver.shows("activeBanner", words); }, 2);
        return driver.stepUntil([&] { return driver.shows("activeBanner", words); }, 15);
    }
};

TEST_F(ModalEventsTest, AnAnnouncedEventBeginsWhileItIsShown) {
    enterLobby("2027-03-07T23:58");
    ModalEvents::Make(eventOf(roundUp)->id());
    // The clock stands at 23:58 on Sunday, so three minutes lead to 00:01 on Monday, when the
    // round-up begins under the open dialog.
    perform("wait 1; expect currentBanner Coming soon; until startTime; skip 3m; until chickletLeaderboardEvent");
    EXPECT_FALSE(stage.driver().shows("currentBanner", "Coming soon"));
    EXPECT_TRUE(eventOf(roundUp)->hasJoin());
    EXPECT_TRUE(AssetBundleLoader::BundleExists("roundup")); // a download
    perform("tap roomLeaderboard/play; gone modalEvents; play 0");
}

TEST_F(ModalEventsTest, AnEventEndsWhileItIsShown) {
    enterLobby("2027-03-05T23:58");
    // The refusal must be in place before the dialog opens, so that its first request for the
    // standings fails and the retry button appears.
    perform("wait 1; network refusing");
    ModalEvents::Make(eventOf(roundUp)->id());
    perform("until standings/retry; network good; tap standings/retry; until chickletLeaderboardEvent");
    perform("expect chickletLeaderboardEvent[1] 200");
    int ends = 0;
    panel()->eventEndAction([&] { ++ends; });
    // Skips from Friday 23:58 over midnight, the event's end. The wait and the closing afterwards
    // give a second report of the end its chance, and only one may be counted.
    perform("skip 3m; wait 4; expect roomLeaderboard/timeLeft 0s; tap modalEvents/close; gone modalEvents");
    EXPECT_EQ(ends, 1);
}

TEST_F(ModalEventsTest, AnEventThatHasEndedBeforeItsPageWasTurnedToDoesNotBeginAgain) {
    enterLobby("2027-03-05T23:58");
    perform("wait 1");
    // Opens at the other event, so that the round-up ends at midnight on a page that isn't in
    // front.
    const auto dialog = ModalEvents::Make(eventOf(shootOut)->id());
    perform("wait 1; skip 3m; wait 1");
    // Turns until the round-up is in front; the second of waiting lets the page settle before
    // panel() is asked again.
    while (panel()->eve()->type()->id() != roundUp) {
        dialog->tapRight();
        perform("wait 1");
    }
    perform("look; expect startTime Ended");
    EXPECT_FALSE(stage.driver().shows("modalEvents", "Starts in"));
    EXPECT_FALSE(stage.driver().shows("currentBanner", "Coming soon"));
}

TEST_F(ModalEventsTest, StandingsThatArriveAfterTheirPageWasTurnedAreAllThere) {
    enterLobby("2027-03-03T15:00");
    // Late answers let the page be turned away before its standings arrive. They come while
    // another page is in front, and must fill this one all the same.
    perform("wait 1; network late");
    ModalEvents::Make(eventOf(roundUp)->id());
    perform("tap modalEvents/next; wait 20; tap modalEvents/previous; wait 1; until chickletLeaderboardEvent");
    EXPECT_EQ(panel()->object().componentsBelow<ChickletLeaderboardEvent>().size(), 16u); // and four free seats
}

TEST_F(ModalEventsTest, AClubsRaceTellsAPlayerWithoutOneHowToTakePart) {
    enterLobby("2027-03-03T15:00");
    // Turns the round-up into a race of clubs, which has to happen before the dialog builds its
    // page.
    eventOf(roundUp)->type()->setOverrides({{"object", "alliance"}});
    clubsAskForLevel(9);
    ModalEvents::Make(eventOf(roundUp)->id());
    perform("until joinClub; wait 1; look; expect timeLeftClub 2d; tap joinClub; gone modalEvents");

    // The player is at level 9: a demand for 9 offered the way to a club, while 10 must show the
    // locked button and its explanation.
    clubsAskForLevel(10);
    ModalEvents::Make(eventOf(roundUp)->id());
    perform("until clubsLocked; wait 1; look; expect descriptionClub aren't in a club; tap clubsLocked");
    perform("tap modalMessage/okay; tap modalEvents/close; gone modalEvents");
}

TEST_F(ModalEventsTest, OnlyADeveloperIsOfferedToJoinByHand) {
    // Both players see the same event on Sunday noon, the day before it begins; only the staff
    // player may get the button. The staff player's dialog stays open for the steps after the
    // loop.
    for (const std::string player : {"regular", "staff"}) {
        enterLobby("2027-03-07T12:00", player);
        ModalEvents::Make(eventOf(roundUp)->id());
        EXPECT_EQ(stage.driver().until("devJoin", 1), player == "staff");
    }
    perform("tap devJoin; tap callbackCancel; gone modalConfirm; tap modalEvents/close");
    ModalEvents::Make(eventOf(shootOut)->id()); // joined already
    EXPECT_FALSE(stage.driver().until("devJoin", 1));
}

TEST_F(ModalEventsTest, DoesWithoutWhatAThemeNamesInVain) {
    enterLobby("2027-03-05T15:00");
    perform("allow passwd");
    // The theme now names a panel that can't be had, so the dialog must leave this event out
    // instead of showing a broken page.
    EventLook::ThemeOf(*eventOf(shootOut))->setOverrides({{"event_panel", "../../../../etc/passwd"}});
    const std::string lost = R"(["nowhere","passwd"])";
    // Three pictures that don't exist may not keep the page from showing its standings or from
    // closing.
    EventLook::ThemeOf(*eventOf(roundUp))
        ->setOverrides({{"banner", lost}, {"promo_image", lost}, {"background", lost}});
    for (const auto &page : ModalEvents::Make(eventOf(roundUp)->id())->object().componentsBelow<EventPanel>(true))
        EXPECT_NE(page->eve(), eventOf(shootOut));
    perform("until chickletLeaderboardEvent; wait 1; look; tap modalEvents/close; gone modalEvents; until buttonPlay");
}

TEST_F(ModalEventsTest, TurnsOnePageAtATimeAndRoundTheEnds) {
    enterLobby("2027-03-05T15:00");
    // No event has this id, so the dialog opens at its first page.
    const auto dialog = ModalEvents::Make(-7);
    const auto pages = dialog->object().componentsBelow<EventPanel>(true);
    EXPECT_EQ(panel(), pages.front());
    // The second swipe comes before the first has finished and must be dropped: one step back from
    // the first page leads round to the last, two would lead one page further.
    dialog->dragTap(ICarousel::SwipeDirection::Right);
    dialog->dragTap(ICarousel::SwipeDirection::Right);
    perform("wait 1");
    EXPECT_EQ(panel(), pages.back());
    // A drag to the left goes forward, here from the last page round to the first.
    perform("drag 70% 20% 30% 20% 0.2; wait 1");
    EXPECT_EQ(panel(), pages.front());

    dialog->tapRight();
    // Closes the dialog in the middle of a turn, which must not hold up the return to the lobby.
    perform("wait 0.2");
    dialog->close();
    perform("wait 1; until buttonPlay");
}

TEST_F(ModalEventsTest, TheBannerDropsWhatHasEndedAndOpensWhatItShows) {
    enterLobby("2027-03-05T23:50");
    // The lobby is opened again after the setting has changed, so that its banner is built with
    // the new speed.
    perform("setting event_banner_speed 0; open contexts/contextMain; until buttonPlay");
    ASSERT_TRUE(bannerComesTo("Double Points"));
    perform("expect activeBanner Coming soon; skip 12m; wait 15");
    // The banner moves on by itself, so the tap must follow as soon as the wanted event is in
    // front.
    ASSERT_TRUE(bannerComesTo("Double Points"));
    perform("tap eventBanner; until doublePoints");
    EXPECT_TRUE(panel()->hasStarted());
    // A day later it is just past midnight on Sunday: the double points are over, while the
    // shoot-out still runs until the end of the day.
    perform("tap modalEvents/close; skip 24h; wait 20");
    EXPECT_FALSE(bannerComesTo("Double Points"));
    EXPECT_TRUE(bannerComesTo("Shoot-Out"));
}

TEST_F(ModalEventsTest, TheOnlyEventOfTheBannerBeginsWhileItIsShown) {
    enterLobby("2027-03-07T23:58");
    // With all other types hidden the banner has nothing to change to, so it must notice the
    // beginning of its only event without turning.
    for (const auto &type : *TypeSelect::Select("events"))
        if (type->id() != roundUp)
            type->setOverrides({{"active_display", 0}});
    perform("open contexts/contextMain; until buttonPlay; expect activeBanner Coming soon; skip 3m; wait 15");
    EXPECT_FALSE(stage.driver().shows("activeBanner", "Coming soon"));
    EXPECT_TRUE(stage.driver().shows("activeBanner", "Round-Up"));
}

} // namespace
