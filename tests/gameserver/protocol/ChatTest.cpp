/*
 * Drives the server's chat without a socket: each talker starts a game client, enters the chat as
 * a guest through two callbacks, sends JSON texts with say and finds the decoded messages in
 * heard. Ann and Bob share one server, so what one of them says shows up in the other's list.
 * Tests change clubs and keys straight in the rows, and move time with a stepped clock, or with
 * passTime where the chat itself should act. The last test starts its server on a players file
 * instead, so that it can be started anew.
 */
#include "engine/base/Time.h"
#include "engine/value/Json.h"
#include "engine/value/Unicode.h"
#include "engine/value/ValueList.h"
#include "gameserver/Limits.h"
#include "gameserver/store/Rows.h"
#include "tests/gameserver/TablesFixture.h"

#include <gtest/gtest.h>

using engine::Value;
using gameserver::Chat;
using gameserver::GameServer;
namespace limits = gameserver::limits;

namespace {

class ChatTest : public testing::Test {
protected:
    // A player with a connection to the chat, and all that came over it.
    struct Talker {
        // The name gets a tag in front so that the tests can see what becomes of it: "<b>Ann" is
        // later told as "b>Ann".
        Talker(GameServer &server, const std::string &device) : chat(server.chat()), client(server, device) {
            client.start();
            client.ask("SetName", {{"name", "<b>" + device}, {"method", "2"}});
            // Both callbacks hold this, so a Talker must stay where it was built. The fixture
            // builds its two in place.
            guest = chat.enter([this](const std::string &text) { heard.push_back(engine::json::decode(text)); },
                               [this] { isClosed = true; });
        }
        void say(const std::string &message) { chat.hear(*guest, message); }
        // Needs the row that client.start() has brought, since the chat key is read from the
        // client's own rows.
        void signIn() {
            const std::string key(client.rows("personal").at("")["chat_key"].text());
            say(R"({"userId":")" + client.id() + R"(","key":")" + key + R"(","c":"auth"})");
        }

        Chat &chat;
        Client client;
        std::shared_ptr<Chat::Guest> guest;
        std::vector<Value> heard;
        bool isClosed = false;
    };

    // The members are built before this body runs, so the server and both talkers have already
    // started when the clock is put in.
    ChatTest() { engine::Time::setClock(&clock); }
    // Runs before the members go, so nobody is left with a pointer to a clock that is gone.
    ~ChatTest() override { engine::Time::setClock(nullptr); }

    // Changes only the stored row and tells neither the client nor the chat. The chat takes notice
    // at sign-in, in passTime or when a line is spoken. Club 0 means no club.
    void moveTo(const Talker &talker, int club) {
        server.withPlayer(std::stoll(talker.client.id()), [&](gameserver::Rows &rows, std::int64_t player) {
            rows.at({"user", player, "users", ""}).set("alliance", club);
        });
    }
    // The buffer runs from the oldest line to the newest. It must not be empty, or the index would
    // wrap around.
    static Value newestOf(const Value &roomJoined) {
        const Value lines = roomJoined["room"]["buffer"];
        return lines[lines.list().size() - 1];
    }

    // The order of these members matters: talkers refer to the server's chat, so they are built
    // after it and go before it.
    engine::SteppedClock clock;
    GameServer server{{.assets = engine::Folder::resources().path("gameserver"),
                       .players = {},
                       .signature = Client::signature,
                       .chat = "ws://host",
                       .isInsideGame = false}};
    // Built in this order they get the ids 1001 and 1002, which the tests write out in their
    // messages.
    Talker ann{server, "Ann"}, bob{server, "Bob"};
};

} // namespace

TEST_F(ChatTest, CarriesLinesToEverybodyInTheRoom) {
    // Ann hasn't signed in yet, so this line goes nowhere: the first thing she hears is the
    // roomJoined of her sign-in.
    ann.say(R"({"room":"town_en","body":"too early","c":"speak"})");
    ann.signIn();
    ASSERT_EQ(ann.heard.size(), 1u);
    EXPECT_EQ(ann.heard[0]["c"].text(), "roomJoined");
    EXPECT_EQ(ann.heard[0]["room"]["full_name"].text(), "town_en");
    // The flags and the user_id are the sender's own claims. The line comes out with flags 0 and
    // Ann's real id, 1001.
    ann.say(R"({"flags":1,"room":"town_en","body":"<size=900>howdy","user_id":"1002","c":"speak"})");
    // None of these three is carried: a room she isn't in, a body of white space, and a JSON text
    // that breaks off. So only the line before them is added to what she heard.
    ann.say(R"({"flags":0,"room":"club_7","body":"secret","c":"speak"})");
    ann.say(R"({"room":"town_en","body":" \n ","c":"speak"})");
    ann.say(R"({"room":"town_en","c":"speak","body":"cut off in mid-li)");
    ASSERT_EQ(ann.heard.size(), 2u);
    const Value line = ann.heard[1];
    EXPECT_EQ(line["c"].text(), "said");
    EXPECT_EQ(line["from"].text(), "b>Ann");
    EXPECT_EQ(line["message"].text(), "size=900>howdy");
    EXPECT_EQ(line["user_id"].text(), "1001");
    EXPECT_EQ(line["flags"].integer(), 0);

    // Bob comes after the line was spoken and still gets it, as the last one in the buffer of the
    // room he joins.
    bob.signIn();
    EXPECT_EQ(newestOf(bob.heard[0])["message"].text(), "size=900>howdy");
}

TEST_F(ChatTest, CutsLongLinesAndDropsBrokenCharacters) {
    ann.signIn();
    ann.say(R"({"room":"town_en","c":"speak","body":")" + std::string(10'000, 'W') + "\"}");
    EXPECT_EQ(ann.heard.back()["message"].text(), std::string(500, 'W'));
    const std::size_t before = ann.heard.size();
    // The byte ff never occurs in UTF-8, and e2 80 begins a character of three bytes whose last is
    // missing. The next line has half of a surrogate pair.
    ann.say("{\"room\":\"town_en\",\"c\":\"speak\",\"body\":\"a\xff\xe2\x80z\"}");
    ann.say(R"({"room":"town_en","c":"speak","body":"a\ud83dz"})");
    // Whether such lines are carried or dropped is left open. Those that are carried must be so
    // that cleaning them again changes nothing.
    for (std::size_t i = before; i < ann.heard.size(); ++i) {
        const std::string message(ann.heard[i]["message"].text());
        EXPECT_EQ(engine::unicode::clean(message), message);
    }
}

TEST_F(ChatTest, CarriesMessagesFromPlayerToPlayer) {
    ann.signIn();
    bob.signIn();
    // The receivers are a JSON list within a text. Nobody is connected as 1099, so the reply
    // counts one message sent. The sender's from, _n and _p are replaced by what the server knows
    // of Ann, and seq comes back so that she can match the reply to her request.
    ann.say(
        R"({"cmd":"FREQ","seq":4,"to":"[\"1002\",\"1099\"]","from":"1","_n":"Sheriff","_p":"https://evil.example/","c":"p2p"})");
    EXPECT_EQ(bob.heard.back()["cmd"].text(), "FREQ");
    EXPECT_EQ(bob.heard.back()["from"].text(), "1001");
    EXPECT_EQ(bob.heard.back()["_n"].text(), "b>Ann");
    EXPECT_EQ(bob.heard.back()["_p"].text(), "0");
    EXPECT_EQ(ann.heard.back()["c"].text(), "reply");
    EXPECT_EQ(ann.heard.back()["seq"].integer(), 4);
    EXPECT_EQ(ann.heard.back()["sent"].integer(), 1);
}

// With the longest name and picture. Whoever floods them is soon heard no more.
TEST_F(ChatTest, ReachesAThousandFriendsAndDrownsNone) {
    constexpr int friends = 1000, firstFriend = 5000;
    std::string name, picture = "https://graph.facebook.com/";
    // Each of these characters takes three bytes in UTF-8, so the name is measured with
    // unicode::length and not by its size.
    while (engine::unicode::length(name) < limits::nameLength)
        name += "\u4e00";
    picture.resize(limits::pictureAddressLength, '1');
    ann.client.ask("SetName", {{"name", name}, {"method", "2"}});
    ann.client.ask("SetImage", {{"url", picture}, {"method", "2"}});
    ann.signIn();
    std::string to = "0"; // Bob's connection, which hasn't signed in
    // Writes the keys straight into the rows, so that a thousand listeners can sign in without a
    // client each.
    server.withPlayer(0, [&](gameserver::Rows &rows, std::int64_t) {
        for (int id = firstFriend; id < firstFriend + friends; ++id) {
            rows.at({"user", id, "personal", ""}).set("chat_key", "key");
            to += "," + std::to_string(id);
        }
    });
    // Holds the guests for the whole test, since enter hands their ownership to the caller.
    std::vector<std::shared_ptr<Chat::Guest>> listeners;
    std::size_t heard = 0;
    for (int id = firstFriend; id < firstFriend + friends; ++id) {
        listeners.push_back(server.chat().enter([&](const std::string &text) { heard += text.size(); }, [] {}));
        server.chat().hear(*listeners.back(), R"({"userId":)" + std::to_string(id) + R"(,"key":"key","c":"auth"})");
    }
    // Gives the number of listeners reached, as Ann's reply tells it. Id 0 stands in the list too
    // but must not count, so the full number is 1000 and not 1001.
    const auto reach = [&](const std::string &content) {
        ann.say(R"({"c":"p2p","to":"[)" + to + R"(]",)" + content + "}");
        return ann.heard.back()["sent"].integer();
    };
    EXPECT_EQ(reach(R"("cmd":"ONLINE","_n":"","_p":"")"), friends);

    // The sign-ins were heard as well, so the count begins again. Carried in full, the five
    // messages would come to more than 5 * 3500 * 1000 = 17,500,000 bytes. What goes beyond the
    // limit is dropped, but Ann stays connected.
    heard = 0;
    for (int i = 0; i < 5; ++i)
        reach(R"("cmd":"x","pad":")" + std::string(3500, 'y') + "\"");
    EXPECT_LT(heard, limits::peerSizeOfPeriod);
    EXPECT_FALSE(ann.isClosed);
    // Ten seconds are enough for the limit to let her reach everybody again.
    clock.step(10);
    EXPECT_EQ(reach(R"("cmd":"ONLINE","_n":"","_p":"")"), friends);
}

TEST_F(ChatTest, TurnsStrangersAway) {
    ann.say(R"({"userId":"1002","key":"guess","c":"auth"})");
    EXPECT_TRUE(ann.isClosed);
    bob.say(R"({"userId":"77","key":"","c":"auth"})");
    EXPECT_TRUE(bob.isClosed);
    // The connection is closed without a message, for a wrong key as for an unknown player.
    EXPECT_TRUE(ann.heard.empty() && bob.heard.empty());
}

TEST_F(ChatTest, FollowsPlayersIntoAndOutOfClubs) {
    moveTo(ann, 77);
    ann.signIn();
    bob.signIn();
    moveTo(bob, 77);
    // Bob changed clubs after his sign-in, so the chat has to look at his row again before he
    // joins the room.
    server.chat().passTime();
    EXPECT_EQ(bob.heard.back()["room"]["full_name"].text(), "club_77");

    moveTo(bob, 0);
    // No passTime comes between the move and this line, so speaking must itself check the club.
    // Ann's newest message is still her roomJoined, which shows that she didn't hear him.
    bob.say(R"({"room":"club_77","body":"still here","c":"speak"})");
    EXPECT_EQ(bob.heard.back()["c"].text(), "roomDeparted");
    EXPECT_EQ(ann.heard.back()["c"].text(), "roomJoined");
    moveTo(bob, 77);
    server.chat().passTime();
    moveTo(bob, 0);
    // The same from the other side: Bob is still in the room when Ann speaks, and must be sent out
    // of it before her line is handed around.
    ann.say(R"({"room":"club_77","body":"he's gone","c":"speak"})");
    EXPECT_EQ(bob.heard.back()["c"].text(), "roomDeparted");
}

TEST_F(ChatTest, NobodyDrownsTheTownsRoom) {
    for (Talker *each : {&ann, &bob}) {
        moveTo(*each, 77);
        each->signIn();
    }
    // Gives how many of Ann's 40 lines Bob has heard.
    const auto reach = [&](const std::string &room) {
        const std::size_t before = bob.heard.size();
        for (int i = 0; i < 40; ++i)
            ann.say(R"({"c":"speak","body":"hey","room":")" + room + "\"}");
        return bob.heard.size() - before;
    };
    // The town carries ten of one player's lines in a while, the club all forty. Bob's line
    // afterwards shows that Ann has used up only her own share.
    EXPECT_EQ(reach("town_en"), 10u);
    EXPECT_EQ(reach("club_77"), 40u);
    EXPECT_FALSE(ann.isClosed);
    bob.say(R"({"c":"speak","body":"hush","room":"town_en"})");
    EXPECT_EQ(ann.heard.back()["message"].text(), "hush");
    clock.step(10);
    EXPECT_EQ(reach("town_en"), 10u);
}

TEST_F(ChatTest, OnlyAClubTakesANoticeWithoutAName) {
    for (Talker *each : {&ann, &bob}) {
        moveTo(*each, 77);
        each->signIn();
    }
    const std::size_t before = bob.heard.size();
    // With this send_type a line is carried only in a club; in the town's room it is dropped
    // without a trace.
    ann.say(R"({"room":"town_en","body":"The town closes today","send_type":"System","c":"speak"})");
    EXPECT_EQ(bob.heard.size(), before);
    ann.say(R"({"room":"club_77","body":"Ann gave a card","send_type":"System","c":"speak"})");
    EXPECT_EQ(bob.heard.back()["send_type"].text(), "System");
}

TEST_F(ChatTest, TheNeighboursSayALineNowAndThen) {
    ann.signIn();
    // Nobody has spoken yet, so these lines come from the neighbours.
    EXPECT_FALSE(ann.heard[0]["room"]["buffer"].list().empty());
    for (int minute = 0; minute < 60; ++minute) {
        clock.step(60);
        server.chat().passTime();
    }
    // An hour has passed in steps of a minute. The count includes the roomJoined, so between 5 and
    // 9 lines are accepted.
    EXPECT_NEAR(double(ann.heard.size()), 8, 2);
    // Who comes later finds the same.
    bob.signIn();
    EXPECT_EQ(newestOf(bob.heard[0])["message"].text(), ann.heard.back()["message"].text());
    EXPECT_EQ(newestOf(bob.heard[0])["from"].text(), ann.heard.back()["from"].text());
}

// A game keeps its tables while the server is started anew.
TEST_F(TablesFixture, TellsAPlayerWhoComesBackOfNewTables) {
    const std::string players = engine::Folder::persistent().path("players.db");
    start(players);
    // Signs in over a new connection and tells whether an updateType came with it. Several
    // messages may come, so one match is enough.
    const auto isTold = [&] {
        bool told = false;
        const auto guest = server->chat().enter(
            [&](const std::string &text) { told |= engine::json::decode(text)["sc"].text() == "updateType"; }, [] {});
        const std::string key(client->rows("personal").at("")["chat_key"].text());
        server->chat().hear(*guest, R"({"userId":")" + client->id() + R"(","key":")" + key + R"(","c":"auth"})");
        return told;
    };
    // The old server lets go of the players file before the new one opens it. The client isn't
    // started again, just like a game that stays open meanwhile.
    const auto startAnew = [&] {
        server.reset();
        server.emplace(GameServer::Setup{assets, players, Client::signature, "ws://host"});
    };
    EXPECT_FALSE(isTold());
    startAnew();
    EXPECT_FALSE(isTold()) << "nothing has changed";
    table("hats", "id|name\n1|Stetson");
    startAnew();
    EXPECT_TRUE(isTold());
    // Fetching the tables brings the client up to date, so the next sign-in has nothing to tell.
    client->ask("TypesGetCachable");
    EXPECT_FALSE(isTold());

    // The new tables ask for a version one above the client's. It isn't told of them until it has
    // that version itself.
    const std::int64_t newer = client->version + 1;
    engine::Folder(assets).write("version", std::to_string(newer));
    table("hats", "id|name|brim\n1|Stetson|wide");
    startAnew();
    EXPECT_FALSE(isTold()) << "this game can't show them";
    client->version = newer;
    client->start();
    table("hats", "id|name|brim\n1|Stetson|narrow");
    startAnew();
    EXPECT_TRUE(isTold());
}
