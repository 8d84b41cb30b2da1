/*
 * Exercises what a user's rows and the game's type tables add up to, and the requests made for
 * that user, against a faked host. The fixture answers each request to Config::HostName with the
 * current text of answer, keeps the message, and makes user 5 the current one. Tests write rows
 * with update() or load types with apply(), then read the outcome through User, Customizations and
 * Helpers. Where a reply is awaited, play() has to run before the result is checked.
 */
#include "data/player/User.h"

#include "clubs/membership/Alliance.h"
#include "core/config/Config.h"
#include "core/contexts/Game.h"
#include "core/time/ServerTime.h"
#include "data/player/Consent.h"
#include "data/player/Customizations.h"
#include "data/tables/TypeSelect.h"
#include "engine/device/Device.h"
#include "engine/net/Network.h"
#include "engine/value/Digest.h"
#include "platform/signin/PublishingEngine.h"
#include "server/requests/ServerRequest.h"
#include "tests/data/DataTest.h"

using namespace engine;

namespace {

class UserTest : public DataTest {
protected:
    UserTest() {
        // The handler reads answer through this when a request comes in, so a test can still
        // change the reply after the fixture is built.
        Network::serve(Config::HostName, [this](const HttpMessage &message) {
            messages.push_back(message);
            return HttpAnswer{200, answer};
        });
        Game::setMe(me);
    }

    // Member initializers run before the constructor's body, so me is set by the time it goes to
    // Game::setMe().
    std::shared_ptr<User> me = MarrowenAuthorityServer::Singleton().get<User>("5");
    std::vector<HttpMessage> messages; // that reached the server
    std::string answer = R"({"code": 1})";
};

} // namespace

TEST_F(UserTest, ReadsWhatThePlayerIs) {
    EXPECT_EQ(me->name(), "0");
    EXPECT_EQ(me->level(), 1);
    EXPECT_FALSE(me->isDev() || me->alliance() || me->cardBack());
    // A level of -3 has to read as 1 below, and dev counts as true though it comes as text.
    update("users", "", R"({"name": "Ada", "level": -3, "dev": "1", "alliance": 57})");
    EXPECT_EQ(me->name(), "Ada");
    EXPECT_EQ(me->level(), 1);
    EXPECT_TRUE(me->isDev());
    EXPECT_EQ(me->alliance(), MarrowenAuthorityServer::Singleton().get("57", "alliance"));
    int daily = 0;
    me->dailyLevel([&](int level) { daily = level; });
    // No play() comes before this, so the callback must have run within dailyLevel(); otherwise
    // daily would still be 0.
    EXPECT_EQ(daily, 1);
}

TEST_F(UserTest, AStreakEndsWithItsTime) {
    ServerTime::set(1000);
    update("users", "", R"({"streak": 5, "streak_ends": 1010})");
    EXPECT_EQ(User::streakTimeLeft(), 10);
    EXPECT_TRUE(User::streaking());
    clock.step(200);
    // The step leads past the end at 1010. The row still says 5, but the length must no longer
    // count it.
    EXPECT_EQ(User::streakTimeLeft() + User::streakLength(), 0);
    EXPECT_FALSE(User::streaking());
    // This is the lowest 32-bit integer: taking the current time from it in 32 bits would
    // overflow, so the time left has to stop at 0 instead.
    update("users", "", R"({"streak": 5, "streak_ends": -2147483648})");
    EXPECT_EQ(User::streakTimeLeft(), 0);
}

TEST_F(UserTest, AsksForTheTiersOnceAMinute) {
    int heard = 0;
    const auto ask = [&] {
        me->tierInfo([&](const ServerRequest::Ref &request) { heard += request->code(); });
        play(1);
    };
    ask();
    ask();
    // Each reply adds its code of 1, so both callers were heard although only one message went
    // out.
    EXPECT_EQ(heard, 2);
    EXPECT_EQ(messages.size(), 1u);
    play(61);
    ask();
    EXPECT_EQ(heard, 3);
    EXPECT_EQ(messages.size(), 2u);

    play(61);
    // The callback holds a copy of this pointer, so the count would stay above 1 for as long as
    // the callback were kept anywhere.
    const auto screen = std::make_shared<int>();
    me->tierInfo([screen](const auto &) { ++*screen; });
    play(1);
    EXPECT_EQ(*screen, 1);
    EXPECT_EQ(screen.use_count(), 1); // the kept answer holds nothing of those who asked
}

TEST_F(UserTest, CountsWhatWaitsInTheLobby) {
    EXPECT_EQ(me->pendingLobbyActions(), 0);
    apply(R"({"ins": [{"0": "TypeSet", "table": "missions", "data": {
        "1": {"requires": [{"type": "cell", "rowSet": "currencies", "rowKey": "2", "column": "amount",
                            "operator": ">=", "target": 3}]},
        "2": {"requires": []}, "5": {"requires": ""}}}]})");
    update("friends", "7", R"({"state": "Asked"})");
    update("friends", "8", R"({"state": "Asked"})");
    update("friends", "9", R"({"state": "Friends"})");
    update("currencies", "9", R"({"type": 9, "amount": 3})");
    update("personal", "", R"({"pending_draw_count": 1})");
    update("messages", "1", R"({"read_time": 0})");
    update("messages", "2", R"({"read_time": 17})");
    update("missions", "1", R"({"type": 1, "active": 1, "claimed": 0})");
    update("missions", "2", R"({"type": 2, "active": "1", "claimed": 0})");
    update("missions", "3", R"({"type": 3, "active": 1, "claimed": 0})");
    update("missions", "4", R"({"type": 2, "active": 1, "claimed": 1})");
    // Eight is friends 7 and 8, unread message 1, mission 2, and four cards: 3 of currency 9 plus
    // 1 pending draw. Mission 1 lacks its 3 of currency 2, mission 3 has no type in the table, and
    // mission 4 is claimed.
    EXPECT_EQ(me->pendingLobbyActions(), 8);
    // Type 5 has a text where the others have a list of requirements, and its mission still adds
    // one.
    update("missions", "5", R"({"type": 5, "active": 1, "claimed": 0})");
    EXPECT_EQ(me->pendingLobbyActions(), 9);
    // While the lobby has no missions yet, the two that are done can't be taken there.
    apply(R"({"ins": [{"0": "TypeSet", "table": "feature_unlocks", "data": {
        "25": {"req_ml": [{"type": "cell", "rowSet": "currencies", "rowKey": "2", "column": "amount",
                           "operator": ">=", "target": 100}]}}}]})");
    EXPECT_EQ(me->pendingLobbyActions(), 7);
    // Nor can the four club cards be drawn while it has no club.
    apply(R"({"ins": [{"0": "TypeSet", "table": "feature_unlocks", "data": {
        "24": {"req_ml": [{"type": "cell", "rowSet": "currencies", "rowKey": "2", "column": "amount",
                           "operator": ">=", "target": 100}]}}}]})");
    // This set names type 24 alone, and the result fits the lock on 25 being gone with the former
    // set: 2 friends, 1 message and the 2 missions again, without the four cards.
    EXPECT_EQ(me->pendingLobbyActions(), 5);
}

TEST_F(UserTest, OnlyDevelopersChooseTheirLobby) {
    apply(R"({"ins": [{"0": "TypeSet", "table": "lobby_variants", "data": {"1": {}, "4": {}}}]})");
    update("users", "", R"({"force_lobby": 4})");
    // The row asks for lobby 4 both times; without dev the wish is ignored and lobby 1 is used.
    EXPECT_EQ(me->getLobby()->id(), 1);
    update("users", "", R"({"force_lobby": 4, "dev": 1})");
    EXPECT_EQ(me->getLobby()->id(), 4);
}

TEST_F(UserTest, SignsInWithTheGameServer) {
    answer = R"({"code": 1, "userId": 1001, "auth": "secret", "platforms": {"DeviceID": {"state": "connected"}},
                 "ins": [{"0": "TypeSet", "table": "sneaked"}]})";
    auto &server = MarrowenAuthorityServer::Singleton();
    std::string answered;
    server.authenticate({{"DeviceID", ValueMap{{"isLoggedIn", 1}}}}, [&](const ValueMap &map) {
        answered = std::string(map["platforms"]["DeviceID"]["state"].text());
    });
    // The request is only under way here; auth and the callback's text arrive during play().
    EXPECT_EQ(server.auth, "");
    play(1);
    ASSERT_EQ(messages.size(), 1u);
    EXPECT_EQ(messages[0].path, "/authPE.php");
    // The payload is the map's JSON in Base64, so it is decoded before the comparison.
    EXPECT_EQ(digest::base64Decode(messages[0].field("payload")), R"({"DeviceID":{"isLoggedIn":1}})");
    EXPECT_EQ(server.auth, "secret");
    EXPECT_EQ(server.me(), server.get("1001", "user"));
    EXPECT_EQ(answered, "connected");
    // The reply carried an "ins" list like those given to apply(), but signing in must not load
    // tables from it.
    EXPECT_FALSE(TypeSelect::Exists("sneaked"));
}

TEST_F(UserTest, WearsWhatIsEquippedOrTheDefault) {
    apply(R"({"ins": [
        {"0": "ObjDef", "object": "user", "rowSets": {"customization_slots": ["type"], "customizations": ["type"]}},
        {"0": "TypeSet", "table": "customization_slots", "data": {"1": {"default_customization": 10}}},
        {"0": "TypeSet", "table": "customizations", "data": {
            "10": {"group": 1, "display_content": {"hat": "felt"}}, "11": {"group": 1, "display_content": {"hat": "straw"}}}}
    ]})");
    const auto who = MarrowenAuthorityServer::Singleton().get<User>("6");
    // User 6 has no rows for the slot yet, so slot 1 falls back to its default, 10, which counts
    // as equipped and unlocked without a row of its own.
    EXPECT_EQ(Customizations::getSlotActiveTemplate(1, "hat", who), "felt");
    EXPECT_EQ(Customizations::geSlotDisplayContent(11)->getJsonDictionary("display_content")["hat"].text(), "straw");
    EXPECT_TRUE(Customizations::customizationEquipped(10, who) && Customizations::customizationUnlocked(10, who));
    EXPECT_FALSE(Customizations::customizationEquipped(11, who) || Customizations::customizationUnlocked(11, who));

    who->getRowSet("customization_slots")->getOrCreate({1})->set("equipped", 11);
    // A stored -1 has to win over the default's free unlock, so 10 reads as locked below once 11
    // is in the slot.
    who->getRowSet("customizations")->getOrCreate({10})->set("unlocked", -1);
    who->getRowSet("customizations")->getOrCreate({11})->set("unlocked", 1);
    EXPECT_EQ(Customizations::getSlotActiveTemplate(1, "hat", who), "straw");
    EXPECT_TRUE(Customizations::customizationEquipped(11, who) && Customizations::customizationUnlocked(11, who));
    EXPECT_FALSE(Customizations::customizationEquipped(10, who) || Customizations::customizationUnlocked(10, who));
}

TEST_F(UserTest, AsksForConsentWhereTheLawDoes) {
    const char *zone = std::getenv("TZ");
    // The text is copied because setenv() may invalidate what getenv() returned; after that, zone
    // only tells whether TZ was set at all.
    const std::string before = zone ? zone : "";
    apply(R"({"ins": [{"0": "TypeSet", "table": "settings",
                       "data": {"1": {"name": "timezone_range", "value": "[3, 4]"}}}]})");
    // POSIX zones count westward, so the signs are reversed: EET-2 is UTC+2, MSK-3 is UTC+3, AZO1
    // is UTC-1 and ODD1:30 is UTC-1:30. Only UTC+3 lies within [3, 4], and the prompt is due for
    // UTC+2 and UTC-1 but not half an hour further west.
    const std::pair<const char *, bool> zones[] = {
        {"EET-2", true}, {"MSK-3", false}, {"AZO1", true}, {"ODD1:30", false}};
    for (const auto &[place, asks] : zones) {
        ::setenv("TZ", place, 1);
        EXPECT_EQ(Helpers::RequiresPrompt(), asks) << place;
        EXPECT_EQ(Helpers::TimeZoneWithinRange(), place == std::string_view("MSK-3")) << place;
    }
    // TZ belongs to the whole process, so it is put back, or removed if it wasn't set, before
    // other tests read the local time.
    zone ? ::setenv("TZ", before.c_str(), 1) : ::unsetenv("TZ");

    EXPECT_TRUE(Helpers::AcceptedTerms());
    // A tos_version of 2 makes the terms count as not accepted until the player's own tos_accepted
    // holds 2 as well.
    apply(R"({"ins": [{"0": "TypeSet", "table": "settings", "data": {"1": {"name": "tos_version", "value": 2}}}]})");
    EXPECT_FALSE(Helpers::AcceptedTerms());
    me->personal()->set("tos_accepted", 2);
    EXPECT_TRUE(Helpers::AcceptedTerms());

    EXPECT_FALSE(Helpers::AdvertisingDisabled());
    me->personal()->set("targeted_ads_opted_out", 1);
    EXPECT_TRUE(Helpers::AdvertisingDisabled());
}
