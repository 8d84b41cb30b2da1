/*
 * Checks objects as holders of row sets: how an authority finds them, how the player's own rows
 * are reached through them, and how stored data replaces what they hold. The server's and the
 * device's authorities keep separate objects, told apart by type and id. Data that comes in
 * through update sends events, while deserialze swaps the rows silently and in place, so handlers
 * attached earlier stay attached.
 */
#include "clubs/membership/Alliance.h"
#include "data/player/User.h"
#include "data/rows/Marrowen.h"
#include "tests/data/DataTest.h"

using namespace engine;

TEST_F(DataTest, FindsObjectsByTypeAndId) {
    auto &server = MarrowenAuthorityServer::Singleton();
    EXPECT_EQ(server.get("5", "user"), server.get<User>("5"));
    EXPECT_NE(server.get("5", "user"), server.get("5", "alliance"));
    // Ids are compared as text, not as numbers.
    EXPECT_NE(server.get("05", "user"), server.get("5", "user"));
    EXPECT_TRUE(server.get<Alliance>("5"));
    EXPECT_FALSE(server.get<MarrowenObject>("5"));
    EXPECT_NE(MarrowenAuthorityDevice::Singleton().get("5", "user"), server.get("5", "user"));
}

TEST_F(DataTest, HasAPlaceForWhatBelongsToThePlayerAlone) {
    EXPECT_EQ(player()->val("name"), Value(0));
    EXPECT_EQ(player()->getInt("level"), 0);
    update("users", "", R"({"name": "Ada", "level": "12"})");
    EXPECT_EQ(player()->val("name"), Value("Ada"));
    EXPECT_EQ(player()->valInt("level"), 12);

    watch(*rowSet("personal"));
    // Asking for the personal row makes it when the set is empty, which is why a mere read sends
    // the events below.
    EXPECT_TRUE(player()->personal());
    EXPECT_EQ(player()->personal(), rowSet("personal")->first());
    EXPECT_EQ(takeEvents(), "set.beforeUpdate- set.beforeAdd set.add set.update ");

    const auto club = MarrowenAuthorityServer::Singleton().get("1", "alliance");
    EXPECT_FALSE(club->personal() || club->defaultRow());
    EXPECT_FALSE((*club)["members"]);
    EXPECT_EQ(complaints, std::vector<std::string>{"Cannot find rowsetmembers"});
}

TEST_F(DataTest, TakesStoredDataInPlaceOfItsOwn) {
    update("users", "", R"({"level": 12})");
    update("friends", "7", R"({"user_id": 7})");
    update("currencies", "2", R"({"type": 2})");
    auto &server = MarrowenAuthorityServer::Singleton();
    const std::string stored = server.serialize(player());
    rowSet("users")->reset();
    update("friends", "8", R"({"user_id": 8})");
    watch(*rowSet("friends"));

    server.deserialze(stored, false);
    // Row 8 has gone and row 7 is back, yet nothing is sent.
    EXPECT_EQ(takeEvents(), "");
    EXPECT_EQ(player()->getInt("level"), 12);
    EXPECT_EQ(rowSet("friends")->count(), 1u);
    update("friends", "7", R"({"user_id": 7, "state": "Asked"})");
    EXPECT_NE(takeEvents(), "") << "who watched before still does";

    // Values that aren't maps are passed over: the 5 leaves friends with its row 7, and of the two
    // hats just row 1 arrives.
    player()->setNativeData({{"friends", 5}, {"hats", ValueMap{{"1", ValueMap{{"size", 4}}}, {"2", 8}}}});
    EXPECT_EQ(rowSet("friends")->count(), 1u);
    EXPECT_EQ(rowSet("hats")->count(), 1u);
    player()->clearAllData();
    EXPECT_EQ(rowSet("friends")->count() + rowSet("hats")->count(), 0u);
}

TEST_F(DataTest, TheDevicesPlayerSignsInAtOnce) {
    EXPECT_TRUE(Marrowen::UsesAuthority(Marrowen::AuthorityType::Device));
    auto &device = MarrowenAuthorityDevice::Singleton();
    EXPECT_EQ(device.auth, "");
    std::string answered;
    // The "x" is ignored: the answer names A1 and comes before authenticate returns.
    device.authenticate({{"DeviceID", ValueMap{{"userId", "x"}}}},
                        [&](const ValueMap &answer) { answered = json::encode(answer); });
    EXPECT_EQ(answered, R"({"userId":"A1","auth":"A1","platforms":{"DeviceID":{}}})");
    EXPECT_EQ(device.auth, "A1");
    EXPECT_EQ(device.me(), device.get("A1", "user"));
}
