/*
 * A staged lobby runs here with a prepared player, whose rows are changed while the tests check
 * what MissionSync makes of them: active and claimable counts, the time of the rollover and the
 * request for new missions. A change travels from the row to the sync, and shows on the sign, the
 * display or a cell. After a change to a statistic the game has to step before the result can be
 * read. The renewal tests move the clock over midnight instead of touching the rows.
 */
#include "progression/missions/MissionSync.h"

#include "engine/object/Scene.h"
#include "engine/text/Text.h"
#include "progression/missions/ChickletDailyMission.h"
#include "progression/missions/MissionDisplay.h"
#include "tests/support/Authored.h"
#include "tests/support/StagedGameTest.h"
#include "ui/binding/TieInDispatcher.h"

using namespace engine;

namespace {

// This player's missions are 102 (three wins), 106 (six games), 112 and 118, whatever the tables hold for the day.
class MissionSyncTest : public StagedGameTest {
protected:
    void SetUp() override {
        perform("options --player tasked --template contexts/contextMain --time 2027-03-01T00:30; wait 3");
    }
    static Ref<MissionSync> sync() { return Game::Context<MissionSync>(); }
    static auto missions() { return (*Game::Me())["missions"]; }
    void setStatistic(const char *name, int count) {
        (*Game::Me())["stats"]->get({name})->set("c", count);
        // Without this step the counts and texts read next could still be those of the old value.
        perform("wait 0.1");
    }
};

TEST_F(MissionSyncTest, CountsWhatIsMetUntilItIsClaimedOrGone) {
    std::vector<int> watched;
    sync()->onActiveMissionCountChange.listen(nobody, [&](int count) { watched.push_back(count); });
    EXPECT_EQ(sync()->activeMissionCount(), 4);
    // Mission 102 is met from 43 wins on. The count has to fall back to 0 when the statistic
    // returns to 42, and must stay at 1 when 44 overshoots the goal.
    for (const auto &[wins, claimable] : {std::pair{42, 0}, {43, 1}, {42, 0}, {44, 1}}) {
        setStatistic("wins", wins);
        EXPECT_EQ(sync()->claimableCount(1), claimable) << wins;
    }
    setStatistic("games_finished", 4);
    // The sum runs over both groups: 102 with its wins and 106 with its games make 2.
    EXPECT_EQ(sync()->claimableCounts({1, 77}), 2);
    perform("expect missionsSign/waiting 2");
    // A claim and a removal each take one mission from the active ones, so the listener hears 3
    // and then 2.
    missions()->get({102})->set("claimed", 1);
    missions()->remove(missions()->get({106}));
    EXPECT_EQ(sync()->claimableCount(1), 0);

    // Back and gone again before its goal was looked at.
    missions()->get({102})->set("claimed", 0);
    // An update that leaves the count as it is must not be passed on: watched holds a single 3 for
    // the mission's return, followed by the 2 for its end.
    missions()->onUpdate.raise(missions()->get({102}));
    missions()->get({102})->set("active", 0);
    perform("wait 0.1; gone missionsSign/waiting");
    EXPECT_EQ(sync()->claimableCount(1), 0);
    EXPECT_EQ(watched, (std::vector{3, 2, 3, 2}));
}

TEST_F(MissionSyncTest, RowsThatChangeAsTheLobbyGoesReachNobody) {
    // The player's rows outlive the sync, so a listener it left behind would still be called by
    // the changes below.
    SceneObject::remove(sync());
    missions()->get({102})->set("claimed", 1);
    missions()->remove(missions()->get({106}));
    perform("wait 0.1"); // without an error
}

TEST_F(MissionSyncTest, AsksAgainAfterAResetThatLiesADayAhead) {
    const auto group = (*Game::Me())["mission_groups"]->get({MissionSync::DailyGroup});
    bool asked = false;
    // One day is 86400 seconds. The stored reset now lies ahead of the clock, which must not keep
    // the sync from sending its request.
    group->set("last_reset_time", group->getInt("last_reset_time") + 86400);
    sync()->missionUpdate([&](const MissionSync::Request &request) { asked = request != nullptr; });
    perform("wait 2");
    EXPECT_TRUE(asked);
}

TEST_F(MissionSyncTest, RollsOverAfterTheOffset) {
    setSetting("daily_mission_reset_offset", 3600);
    // An offset of 3600 puts the rollover at 01:00. The clock stands at 00:30, so 1800 seconds
    // remain, less the few that the start has used.
    EXPECT_EQ(sync()->lastRollover() % 86400, 3600);
    EXPECT_NEAR(sync()->timeToReset(), 1800, 10);
}

TEST_F(MissionSyncTest, TheDisplayMovesOnWithTheGoals) {
    // Only 102 and 106 keep a goal, so the display has to go from the one to the other and then to
    // "None!".
    for (const auto &mission : TypeSelect::Select("missions")->rows())
        if (mission->id() != 102 && mission->id() != 106)
            mission->setOverrides({{"requires", "[]"}});
    // Moving on is a matter of display only; the count at the end proves that no mission was
    // removed for it.
    const auto rows = missions()->count();
    makeAuthored(R"(<object name="next"><Text style="label"/><MissionDisplay _missionText="#next"/></object>)",
                 Game::Context());
    const auto shown = [] { return Scene::first<MissionDisplay>()->object().component<Text>()->text(); };
    perform("wait 0.1");
    EXPECT_EQ(shown(), "Win 3 games");
    setStatistic("wins", 43);
    EXPECT_EQ(shown(), "Finish 4 games");
    setStatistic("games_finished", 4);
    EXPECT_EQ(shown(), "None!");
    EXPECT_EQ(missions()->count(), rows);
}

TEST_F(MissionSyncTest, ACellOfAnotherOwnerShowsTheStateItIsMovedTo) {
    const auto cell = makeAuthored(R"(<object name="mission">
        <ChickletDailyMission _stateObjects="#StateReady, #StateClaimed"/><TieInDispatcher/>
        <object name="description"><Text style="label"/><TieInReceiver/></object>
        <object name="StateReady"/><object name="StateClaimed"/></object>)",
                                   Game::Context());
    // This row comes from the mission table and not from the player's missions, so the cell can't
    // take its state from it and must keep the one it is given.
    cell->component<TieInDispatcher>()->dispatch(TypeSelect::Select("missions", 102));
    EXPECT_EQ(cell->child("description")->component<Text>()->text(), "Win 3 games");
    for (const auto &[state, isClaimed] : {std::pair{"StateReady", false}, {"StateClaimed", true}}) {
        cell->component<ChickletDailyMission>()->toStateByName(state);
        EXPECT_EQ(cell->child("StateClaimed")->isActive(), isClaimed);
    }
}

// This player has reached 101, 102 and 103, and has claimed none of them.
class MissionRenewalTest : public StagedGameTest {
protected:
    void SetUp() override {
        perform("options --player hired --template contexts/contextMain --time 2027-03-03T12:00; wait 3");
    }
};

TEST_F(MissionRenewalTest, CountsAnewWhatComesAgain) {
    perform("expect missionsSign/waiting 3; skip 1d; wait 31; gone missionsSign/waiting");
    // The limit of 30 days ends the loop should mission 101 never return; the check after it then
    // fails.
    for (int days = 0; held("missions", "101", "active") != 1 && days < 30; ++days)
        perform("skip 1d; wait 31");
    EXPECT_EQ(held("missions", "101", "active"), 1);
    // Mission 101 is active again, but what the player did for its earlier round must not make it
    // claimable at once.
    perform("gone missionsSign/waiting");
    EXPECT_EQ(held("stats", "missions_done", "c"), 3);
}

TEST_F(MissionRenewalTest, LeavesAClaimThatMidnightOvertookToTheLetter) {
    // Twelve hours from noon lead just past midnight while the missions are still on the screen,
    // so the claim tapped next belongs to the day before.
    perform("tap missionsSign; wait 1; network late; skip 12h");
    Game::Context<MissionSync>()->autoMissionUpdate();
    perform("tap chickletMissions[1]/claim; until modalMessage 30; network good; tap modalMessage/okay; wait 6");
    perform("expect chickletMissions[1] 0/3; tap buttonBack; until missionsSign");
    // The balance and the number of missions done show that the overtaken claim neither loses a
    // prize nor pays it twice.
    EXPECT_EQ(held("currencies", "2"), 2400);
    EXPECT_EQ(held("stats", "missions_done", "c"), 3);
}

} // namespace
