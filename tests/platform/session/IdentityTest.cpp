// What the game tells about its player, and learns, from the social network, the games service and the push service.
#include "core/config/Config.h"
#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "engine/services/PlatformUser.h"
#include "engine/services/PushMessages.h"
#include "engine/services/SocialNetwork.h"
#include "engine/value/Digest.h"
#include "platform/analytics/BucketTestingSync.h"
#include "platform/notifications/CrmNotificationReceiver.h"
#include "platform/notifications/NotificationWrapper.h"
#include "platform/session/PublishingLeaderboards.h"
#include "platform/signin/PublishingEngine.h"
#include "tests/support/GameTest.h"

using namespace engine;

namespace {

// Prepares the answers of the server and of the services before the player enters, then lets the
// game sign in and reads what it told each side. Answers are edited as text, so a change has to be
// made before the request that reads it.
class IdentityTest : public GameTest {
protected:
    IdentityTest() {
        Config::setDistributionPlatform(DistributionPlatform::GooglePlay);
        // Adds the setting in front of entry 94 and repeats that entry's beginning, so the table
        // stays valid JSON.
        replace("TypesGetCachable", R"("94": {)",
                R"("2": {"id": 2, "name": "notification_provider", "value": "NotifProviderCrm"}, "94": {)");
        network.answers["/me?fields=name,first_name,last_name,email"] = {
            {"id", "55"}, {"first_name", "Ada"}, {"last_name", "Étoile"}, {"email", "ada@ranch.example"}};
    }
    // Changes the first occurrence only. The piece must be present: otherwise find gives npos and
    // std::string::replace throws out_of_range.
    void replace(const std::string &command, const std::string &piece, const std::string &with) {
        std::string &answer = server.answers[command];
        answer.replace(answer.find(piece), piece.size(), with);
    }
    void letAnotherSignIn() {
        network.allows = true;
        replace("", R"("7")", R"("8")");
        // The reference sees the edits made by replace, and the loop ends once no "7" is left.
        for (std::string &me = server.answers["GetMe"]; me.find(R"("7")") != me.npos;)
            replace("GetMe", R"("7")", R"("8")");
        PublishingEngine::FacebookConnect("contextWelcome", nullptr);
        player.step(2);
    }
    // Must come before enter(), which reads GetMe. Method 1 stands for a value set automatically,
    // 2 for one the player chose.
    void profileWasSetBy(const std::string &method) {
        replace("GetMe", R"("level")",
                R"("name_method": )" + method + R"(, "image_method": )" + method + R"(, "level")");
        replace("GetMe", R"("version")", R"("contact_info_method": )" + method + R"(, "version")");
    }
    // Name, picture and mail address, parted by bars. A part that was never sent stays empty, so
    // "||" means the game told nothing.
    std::string toldProfile() const {
        return server.parameter("SetName", "name") + "|" + server.parameter("SetImage", "url") + "|" +
               server.parameter("SetContactInfo", "email");
    }

    SocialNetwork &network = Service<SocialNetwork>::get();
    PlatformUser &gamesService = Service<PlatformUser>::get();
    PushMessages &push = Service<PushMessages>::get();
};

TEST_F(IdentityTest, ANewPlayerGetsTheTownsNameAndPicture) {
    enter();
    EXPECT_EQ(toldProfile(), "Player|https://play.pellwick.example/clients/art/avatar.png|");
}

TEST_F(IdentityTest, TheGamesServiceReplacesAnAutomaticName) {
    profileWasSetBy("1");
    gamesService.available = true;
    gamesService.userName = "Ace";
    enter();
    // The name is replaced, but no picture or address is sent along with it.
    EXPECT_EQ(toldProfile(), "Ace||");
}

TEST_F(IdentityTest, TheSocialNetworkGoesBeforeBoth) {
    profileWasSetBy("1");
    // Both services are there, and the social network must win.
    gamesService.available = network.loggedIn = true;
    enter();
    // The last name is cut to its first letter. É takes two bytes in UTF-8, so the cut has to go
    // by characters.
    EXPECT_EQ(toldProfile(), "Ada É.|https://graph.facebook.com/55/picture?type=large|ada@ranch.example");
}

TEST_F(IdentityTest, WhatThePlayerChoseStays) {
    profileWasSetBy("2");
    network.loggedIn = true;
    enter();
    // The network could offer a name, a picture and an address, and still none of them is sent.
    EXPECT_EQ(toldProfile(), "||");
}

TEST_F(IdentityTest, ConnectingMayBringAnotherPlayer) {
    enter();
    std::string told;
    const auto note = [&](bool connected) { told += (connected ? "yes " : "no ") + Game::Me()->id() + ", "; };
    // Neither this nor the next attempt connects, as the network does not allow it yet. Both
    // report "no" and player 7 stays.
    PublishingEngine::ForcePromptConnect(PublishingEngine::AuthenticationPlatform::DeviceID, "contextWelcome", note);
    PublishingEngine::FacebookConnect("contextWelcome", note);
    player.step(1);
    network.allows = true;
    replace("", R"("7")", R"("8")");
    // Holds the context of player 7, which must be gone once player 8 has signed in.
    const auto before = Game::Context();
    PublishingEngine::FacebookConnect("contextWelcome", note);
    player.step(2);
    EXPECT_FALSE(before);
    EXPECT_EQ(digest::base64Decode(server.parameter("PESaveKeys", "payload")),
              R"({"fb_token":"token","fb_uid":"1000"})");
    // Already connected, so the callback is called at once, and GetMe is not asked a third time.
    PublishingEngine::FacebookConnect("contextWelcome", note);
    EXPECT_EQ(told, "no 7, no 7, yes 8, yes 8, ");
    EXPECT_EQ(server.count("GetMe"), 2);
}

TEST_F(IdentityTest, TheTestsMetricsFollowWhoeverSignsIn) {
    // Puts two tables in front of the first one and ends with the text it replaced, so the rest of
    // the answer still fits.
    replace("TypesGetCachable", R"({"0": "TypeSet")", R"(
        {"0": "TypeSet", "table": "bucket_test_buckets", "data": {"2": {"id": 2}}},
        {"0": "TypeSet", "table": "bucket_test_metrics", "data": {
            "17": {"id": 17, "bucket_test": 1, "type": "Goal", "ml": "[]"}}}, {"0": "TypeSet")");
    enter();
    Game::Context()->add<BucketTestingSync>();
    // Long enough for a report to fall due, had the player joined a test.
    player.step(31);
    EXPECT_EQ(server.count("BucketTestingUpdate"), 0) << "the first player is in no test";
    // The join has to be in the answer before the sign-in, which reads it for player 8.
    replace("GetMe", R"("version")", R"("bucket_joins": "[[1,2]]", "version")");
    letAnotherSignIn();
    // Place 0 and metric 17, the one metric that belongs to test 1.
    EXPECT_EQ(server.parameter("BucketTestingUpdate", "data"), "0.17");
}

TEST_F(IdentityTest, ScoresAreReportedOnce) {
    // Only the first board qualifies: the second belongs to clubs, the third has nothing to
    // measure, and the fourth has no id for this store.
    replace("TypesGetCachable", R"({"0": "TypeSet")", R"({"0": "TypeSet", "table": "leaderboards", "data": {
        "1": {"id": 1, "object": "user", "ml": COINS, "google_play": "coins"},
        "2": {"id": 2, "object": "alliance", "ml": COINS, "google_play": "club"},
        "3": {"id": 3, "object": "user", "ml": "[]", "google_play": "empty"},
        "4": {"id": 4, "object": "user", "ml": COINS, "google_play": "", "game_center": "apple"}}}, {"0": "TypeSet")");
    // Three boards contain the placeholder and replace changes one at a time.
    for (int i = 0; i < 3; ++i)
        replace("TypesGetCachable", "COINS",
                R"("[{\"type\": \"cell\", \"rowSet\": \"currencies\", \"rowKey\": \"2\", )"
                R"(\"column\": \"amount\", \"operator\": \">=\", \"target\": 1}]")");
    enter();
    EXPECT_EQ(gamesService.scores, (std::map<std::string, std::int64_t>{{"coins", 1500}}));
    gamesService.scores.clear();
    // The score is still 1500, so a second call sends nothing.
    PublishingLeaderboards::Submit();
    EXPECT_TRUE(gamesService.scores.empty());
}

TEST_F(IdentityTest, ThePushServiceAndTheServerLearnOfEachOther) {
    enter();
    EXPECT_EQ(push.user, "7");
    push.onToken.raise("abc");
    player.step(1);
    // The token goes to the server as JSON in base64. The notification id is sent too, although it
    // is empty.
    EXPECT_EQ(digest::base64Decode(server.parameter("PESaveKeys", "payload")),
              R"({"android_notif_token":"abc","android_notif_id":""})");
}

TEST_F(IdentityTest, ThePushServiceFollowsWhoeverSignsIn) {
    // With the terms accepted and no opt-out, the player is subscribed on entering.
    replace("GetMe", R"("version")", R"("tos_accepted": 1, "optout_notif": 0, "version")");
    enter();
    EXPECT_TRUE(push.subscribed);
    // Finds the piece that the first call put in. Player 8 has opted out, so the subscription must
    // end with the change of player.
    replace("GetMe", R"("optout_notif": 0)", R"("optout_notif": 1)");
    letAnotherSignIn();
    EXPECT_EQ(push.user, "8");
    EXPECT_FALSE(push.subscribed);
}

TEST_F(IdentityTest, OnlyAnEarlyNotificationHasOpenedTheGame) {
    Config::setDistributionPlatform(DistributionPlatform::AppleAppStore);
    enter();
    player.step(3);
    std::string code;
    NotificationWrapper::OnNotificationOpened().listen(
        nobody, [&](const NotificationPayload &payload) { code = payload.data["bonusCode"].text(); });
    // Going back to the welcome scene does not make a later notification one that launched the
    // game.
    Game::Singleton()->reloadScene("contextWelcome");
    player.step(1);
    // The bonus code in the link replaces the one given beside it, so listeners get HOWDY and not
    // "old".
    push.onOpened.raise({.data = {{"ab_uri", "pellwick://bonusCode/HOWDY"}, {"bonusCode", "old"}}, .body = {}});
    EXPECT_EQ(code, "HOWDY");
    EXPECT_FALSE(NotificationWrapper::LaunchNotification());
}

TEST_F(IdentityTest, TheSessionNamesTheNotificationThatOpenedTheGame) {
    start();
    // Raises nothing until the receiver exists, but does so before the welcome scene, while the
    // game is still starting.
    ASSERT_TRUE(player.stepUntil([] { return bool(Scene::first<CrmNotificationReceiver>()); }, 5));
    push.onOpened.raise({.data = {{"notifType", "4"}}, .body = {}});
    // A second notification must not replace the first: the session is logged with 4.
    push.onOpened.raise({.data = {{"notifType", "5"}}, .body = {}});
    ASSERT_TRUE(player.until("contextWelcome"));
    EXPECT_EQ(server.parameter("LogSession", "notif"), "4");
}

} // namespace
