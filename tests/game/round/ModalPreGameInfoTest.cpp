/*
 * Tests the dialog before a game that tells of the next tier and of friends who completed the
 * level. The fixture deals a level, blocks friend 9, and builds the dialog from a request whose
 * parsed answer it sets itself, so each test chooses the server's words. Closings are counted
 * through the dialog's callback.
 */
#include "game/round/ModalPreGameInfo.h"

#include "engine/value/Json.h"
#include "server/requests/ServerRequest.h"
#include "tests/support/StagedGameTest.h"

using namespace engine;

namespace {

class ModalPreGameInfoTest : public StagedGameTest {
protected:
    // In its variant with the points, over a game with a streak goal.
    void show(const std::string &answer) {
        deal(912);
        setSetting("level_in_pre_game_dialog", "0");
        (*Game::Me())["friends"]->getOrCreate({9})->set("state", "Blocked");
        // The request is sent just to have an object for the dialog. Its answer is replaced before
        // Make reads it.
        const auto request = ServerRequest::Send("StatsLog", nullptr, {{"stat", "test"}, {"statAmount", "1"}});
        request->setParsed(json::decode(answer));
        ModalPreGameInfo::Make(*request, [this] { ++closings; });
        perform("wait 1.2; look");
    }

    int closings = 0;
};

TEST_F(ModalPreGameInfoTest, TellsTheWayToTheNextTierAndWhoHasWon) {
    show(R"({"nextId": 8, "pointsToNext": 12500, "friendsCompleted": [9, 1001]})");
    // Friend 9 is blocked, so of the two ids 1001 alone is counted and there is no second
    // chicklet.
    perform("expect pointsInfo 12,500 points; expect nextTierText Cowhand; expect completed 1");
    EXPECT_EQ(stage.driver().tree("chickletFriendCompleted[2]"), "");
    perform("gone modalPreGameInfo; wait 1; expect streakSign cards in a row; wait 2");
    EXPECT_EQ(closings, 1);
    EXPECT_EQ(stage.driver().tree("minStreakText"), "");
}

TEST_F(ModalPreGameInfoTest, GreetsTheLeaderAndHidesBlockedFriends) {
    show(R"({"nextId": -1, "friendsCompleted": [9]})");
    perform("expect nextTierText You're at the top!");
    EXPECT_FALSE(stage.driver().shows("pointsInfo", "to reach"));
    EXPECT_EQ(stage.driver().tree("friends"), "");
}

} // namespace
