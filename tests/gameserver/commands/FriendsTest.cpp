/*
 * Drives two game clients against one test server and compares what each holds afterwards:
 * relations, messages and copies of a puzzle piece. A command goes out as one player, and the
 * result is then read from both sides, because one command may change the rows of two players.
 * Where commands would take too long, as with crowds of strangers, the rows are written straight
 * into the store through withPlayer. Answers that neighbours plan for later are reached by moving
 * the clock with skip, and the last test also listens on the chat as a second connection of the
 * player.
 */
#include "engine/value/Convert.h"
#include "engine/value/Json.h"
#include "gameserver/Limits.h"
#include "gameserver/people/Plans.h"
#include "gameserver/store/Rows.h"
#include "tests/gameserver/town/TownFixture.h"

using namespace gameserver;

namespace {

// Two players, and a puzzle of one piece.
class FriendsTest : public TownFixture {
protected:
    // The tables come first and the server starts with them; the second client needs *server and
    // so comes last. Gifting type 1 points at the one puzzle there is, 2 at a puzzle without a row
    // in collections, 3 at something that is no puzzle, and there is no 4;
    // RefusesWhatCannotBeGiven relies on all four.
    FriendsTest() {
        table("calendar", "id|type|subtype|from|every|lasts\n1|4|1|2020-01-01|1 day|1 day");
        table("collections", "id|collection_group|piece_count|payout\n1|1|1|gives 100 gems");
        table("gifting", "id|type_table|type_id\n1|collections|1\n2|collections|2\n3|currencies|2");
        start();
        other.emplace(*server, "other").start();
    }

    // True only for code 1, so a refusal of whatever kind counts as false. acceptValue is 1 for
    // every command, which means that a Reply sent from here accepts.
    static bool does(Client &who, const std::string &command, const std::string &whom) {
        return who.ask("FriendList" + command, {{"userId", whom}, {"acceptValue", "1"}})["code"].integer() == 1;
    }
    // Syncs first, so that the row shows what the server holds now and not what the last answer
    // left in the client. A missing row reads "-", which keeps it apart from every named state.
    static std::string state(Client &who, const std::string &whom) {
        who.ask("FriendListSync");
        const auto row = who.rows("friends").find(whom);
        return row == who.rows("friends").end() ? "-" : engine::convert::toText(row->second["state"]);
    }
    // The first player's view of the other comes first: after client asks, this is "Pending
    // Asked", and after other asks, "Asked Pending".
    std::string states() { return state(*client, other->id()) + " " + state(*other, client->id()); }

    // Plays for prizes and converts them until there are at least this many copies. It may end
    // with more, so tests read copies() afterwards instead of relying on count. ASSERT_EQ leaves
    // only this method, which keeps a refused conversion from looping on; the calling test still
    // continues.
    void findPieces(int count) {
        while (copies(*client) < count) {
            client->ask("GameBefore");
            client->ask("GamePhase1Prize", {{"rewardType", "1"}});
            ASSERT_EQ(refusal("CollectionConvert", {{"collectionConversionType", "1"}}), "");
        }
    }
    static std::int64_t copies(Client &who) { return who.number("collection_pieces", "1|0|0", "amount"); }
    // Why it is refused, with one field changed; empty when it is given.
    std::string give(const std::string &field = "amount", const std::string &value = "1") {
        // These defaults make a gift that is accepted, so a refusal can be put down to the one
        // field that the caller changes. Called without arguments, give() just writes amount 1
        // over itself.
        std::map<std::string, std::string> fields{
            {"giftingType", "1"}, {"recipient", other->id()}, {"amount", "1"}, {"rowKey", "1|0|0"}};
        fields[field] = value;
        return refusal("GiftingSendAmount", {fields.begin(), fields.end()});
    }

    // Optional because it can be built only once a server runs. A test that calls start() again
    // must emplace it again too, or it would not belong to the new server.
    std::optional<Client> other;
};

} // namespace

// The steps form one story: each begins with the states the one before has left, so a row put in
// between changes what the later ones must expect. While both block, an Unblock by the first gives
// "Blockee Blocked" and not "- -", since the other's block still stands.
TEST_F(FriendsTest, EachCommandNeedsItsRelationAndChangesBothSides) {
    const struct {
        bool isFirst;
        const char *command;
        bool isDone;
        const char *states;
    } steps[] = {
        {true, "Unfriend", false, "- -"},
        {true, "Ask", true, "Pending Asked"},
        {true, "Reply", false, "Pending Asked"},
        {false, "CancelRequest", false, "Pending Asked"},
        {true, "CancelRequest", true, "- -"},
        {false, "Ask", true, "Asked Pending"},
        {true, "Reply", true, "Friend Friend"},
        {false, "Unfriend", true, "- -"},
        {true, "Block", true, "Blocked Blockee"},
        {false, "Ask", false, "Blocked Blockee"},
        {false, "Unblock", false, "Blocked Blockee"},
        // To block first must not keep the other from blocking too.
        {false, "Block", true, "Blocked Blocked"},
        {false, "Block", true, "Blocked Blocked"},
        {true, "Unblock", true, "Blockee Blocked"},
        {true, "Unblock", false, "Blockee Blocked"},
        {false, "Unblock", true, "- -"},
    };
    for (const auto &step : steps) {
        SCOPED_TRACE(std::to_string(&step - steps) + " " + step.command);
        // isFirst chooses the sender, and the target is then the other of the two.
        EXPECT_EQ(step.isFirst ? does(*client, step.command, other->id()) : does(*other, step.command, client->id()),
                  step.isDone);
        // Checked after refused steps as well: a refusal must leave both sides as they were.
        EXPECT_EQ(states(), step.states);
    }
}

// Rows that strangers cause in a player's list are limited, and reaching that limit must cost the
// player neither old nor new friendships of his own making. Each crowd gets a fresh server, so the
// rows of one don't add to those of the next.
TEST_F(FriendsTest, ManyStrangersWhoAskOrBlockAPlayerEndNoFriendships) {
    const struct {
        const char *state;
        std::int64_t strangers;
    } crowds[] = {
        {"Asked", limits::rowsOfOthers}, {"Blockee", limits::rowsOfOthers}, {"Blockee", limits::rowsOfRowSet}};
    for (const auto &[state, strangers] : crowds) {
        SCOPED_TRACE(std::string(state) + " " + std::to_string(strangers));
        start();
        other.emplace(*server, "other").start();
        server->withPlayer(std::stoll(client->id()), [&](Rows &rows, std::int64_t player) {
            for (std::int64_t stranger = 5001; stranger <= 5000 + strangers; ++stranger)
                rows.at({"user", player, "friends", std::to_string(stranger)}).set("state", state);
        });
        // With the list full of strangers the request finds no room, and it must not leave half a
        // relation behind, such as a Pending without its Asked.
        EXPECT_FALSE(does(*other, "Ask", client->id()));
        EXPECT_EQ(states(), "- -");

        // The block holds although the blocked player gets no Blockee row. His Ask and his message
        // below must therefore be refused because of the row on the blocker's side alone.
        EXPECT_TRUE(does(*other, "Block", client->id()));
        EXPECT_EQ(states(), "- Blocked");
        EXPECT_FALSE(does(*client, "Ask", other->id()));
        EXPECT_EQ(refusal("MessageCompose", {{"userId", other->id()}, {"message", "Howdy"}, {"replyTo", "-1"}}),
                  "one of them has blocked the other");
        // A block of his own still finds room, and when the other unblocks, that side turns to
        // Blockee, just as it does without a crowd.
        EXPECT_TRUE(does(*client, "Block", other->id()));
        EXPECT_TRUE(does(*other, "Unblock", client->id()));
        EXPECT_EQ(states(), "Blocked Blockee");
        EXPECT_TRUE(does(*client, "Unblock", other->id()));

        // What the player starts himself isn't held back by the crowd, so the same two can still
        // become friends.
        EXPECT_TRUE(does(*client, "Ask", other->id()));
        EXPECT_TRUE(does(*other, "Reply", client->id()));
        EXPECT_EQ(states(), "Friend Friend");
    }
}

TEST_F(FriendsTest, WhoHasAllFriendsThatThereMayBeCanStillBlock) {
    // Writes count rows with ids from first on. The two calls below start at 5001 and 7001, so the
    // second adds rows instead of overwriting friends as long as rowsOfRowSet is at most 2000.
    const auto fill = [&](const char *state, std::int64_t first, std::int64_t count) {
        server->withPlayer(std::stoll(client->id()), [&](Rows &rows, std::int64_t player) {
            for (std::int64_t one = first; one < first + count; ++one)
                rows.at({"user", player, "friends", std::to_string(one)}).set("state", state);
        });
    };
    fill("Friend", 5001, limits::rowsOfRowSet);
    EXPECT_FALSE(does(*client, "Ask", other->id()));
    // Blocks have room of their own beyond the full list of friends. The Unblock gives this one
    // back, so that the strangers at 7001 and up fill exactly that room and the last Block finds
    // none.
    EXPECT_TRUE(does(*client, "Block", other->id()));
    EXPECT_TRUE(does(*client, "Unblock", other->id()));
    fill("Blocked", 7001, limits::rowsForBlocks);
    EXPECT_FALSE(does(*client, "Block", other->id())) << "not without end";
}

// A neighbour, here player 1, is free of the limit on requests from others that stops a player's
// list in the test of the crowds.
TEST_F(FriendsTest, NeighboursBefriendTheWholeTown) {
    server->withPlayer(1, [](Rows &rows, std::int64_t neighbour) {
        for (std::int64_t player = 5001; player <= 5000 + limits::rowsOfRowSet; ++player)
            rows.at({"user", neighbour, "friends", std::to_string(player)}).set("state", "Asked");
    });
    EXPECT_TRUE(does(*client, "Ask", "1"));
}

TEST_F(FriendsTest, ANeighbourSaysYesALittleLaterUnlessTheRequestWasTakenBack) {
    for (const char *neighbour : {"1", "2", "3"})
        EXPECT_TRUE(does(*client, "Ask", neighbour));
    does(*client, "CancelRequest", "2");
    does(*client, "Block", "3");
    // Asked before the clock moves: the yes must come later and not with the request.
    EXPECT_EQ(state(*client, "1"), "Pending");
    skip(30);
    // The three states are joined without a space: "Friend" for 1, "-" for 2, whose request was
    // cancelled, and "Blocked" for 3. A planned yes must not undo either of the last two.
    EXPECT_EQ(state(*client, "1") + state(*client, "2") + state(*client, "3"), "Friend-Blocked");
}

TEST_F(FriendsTest, NeighboursDoWhatTheyPlannedBeforeTheClockWasPutBack) {
    does(*client, "Ask", "1");
    EXPECT_EQ(refusal("MessageCompose", {{"userId", "2"}, {"message", "Howdy"}, {"replyTo", "-1"}}), "");
    // Seen from here, both plans lie some 400 days ahead. They must be carried out now, or the
    // player would wait that long for the friendship and the answer.
    skip(-400 * day);
    EXPECT_EQ(state(*client, "1"), "Friend");
    client->ask("MessagesSync");
    EXPECT_EQ(client->rows("messages").size(), 1u);
    server->withPlayer(std::stoll(client->id()), [](gameserver::Rows &rows, std::int64_t player) {
        EXPECT_TRUE(gameserver::plans::all(rows, player).empty()) << "the chat would tell of them again";
    });
    // Goes past the time for which the answer was first planned. Had the plan been kept, a second
    // message would come now.
    skip(400 * day + 60);
    client->ask("MessagesSync");
    EXPECT_EQ(client->rows("messages").size(), 1u) << "an answer comes once";
}

TEST_F(FriendsTest, TheOtherGameLearnsOfAChangeWithItsNextAnswer) {
    for (const char *command : {"Ask", "CancelRequest"}) {
        does(*client, command, other->id());
        // A request that has nothing to do with friends, and no FriendListSync before it: the
        // changed row must come along by itself, and after CancelRequest so must its removal.
        other->ask("EmptyRequest");
        EXPECT_EQ(other->rows("friends").size(), command == std::string("Ask") ? 1u : 0u);
    }
}

TEST_F(FriendsTest, AGiftLeavesOnePlayerWhenItReachesTheOtherAndOnlyOnce) {
    findPieces(3);
    const std::int64_t all = copies(*client);
    EXPECT_EQ(give(), "");
    // Sends the same request once more, as after a lost answer. The copies must fall by one, not
    // by two.
    client->askAgain();
    EXPECT_EQ(copies(*client), all - 1);
    other->ask("EmptyRequest");
    EXPECT_EQ(copies(*other), 1) << "with whatever answer comes next";

    other->ask("MessagesSync");
    // ASSERT and not EXPECT, because at("1") below would throw without the message.
    ASSERT_EQ(other->rows("messages").size(), 1u);
    EXPECT_EQ(engine::json::decode(other->rows("messages").at("1")["vars"].text())["piece"].text(), "A1");
}

TEST_F(FriendsTest, AGiftIsToldUnlessTooMuchIsUnreadAndInPlaceOfTheOldestOfTooMany) {
    std::string results;
    // Fills the mailbox with read letters, numbered from 1001 so that they stay apart from the
    // gift letters, which count from 1.
    for (std::size_t id = 1001; id <= 1000 + limits::letters; ++id)
        results += (results.empty() ? "\"" : ", \"") + std::to_string(id) + R"(": {"folder": 2, "read_time": 1})";
    // The stream is a temporary and closes at the end of this statement, so the file is complete
    // before start() makes new players from it.
    std::ofstream(assets + "/newPlayer.json")
        << R"({"collection_pieces": {"1|0|0": {"amount": 1000}}, "messages": {)" << results << "}}";
    start();
    other.emplace(*server, "other").start();
    // Gives count gifts, all of which must be accepted, and returns how many letters the other has
    // beyond the results from the file.
    const auto lettersAfterGifts = [&](std::size_t count) {
        for (; count > 0; --count)
            EXPECT_EQ(give(), "");
        other->ask("MessagesSync");
        return other->rows("messages").size() - limits::letters;
    };
    EXPECT_EQ(lettersAfterGifts(1), 1u) << "beside all the results";
    // Now letters + 1 gifts were given but only letters of them are told: with that many unread,
    // the newest stays untold, and the oldest, "1", is kept.
    EXPECT_EQ(lettersAfterGifts(limits::letters), limits::letters);
    EXPECT_TRUE(other->rows("messages").contains("1"));

    // Once all are read, a new letter may push out an old one. The number stays the same, gift
    // letter "1" goes, and the result 1001 stays although it was there earlier.
    other->ask("MessagesRead", {{"folderId", "-1"}});
    EXPECT_EQ(lettersAfterGifts(1), limits::letters);
    EXPECT_FALSE(other->rows("messages").contains("1"));
    EXPECT_TRUE(other->rows("messages").contains("1001"));
}

TEST_F(FriendsTest, RefusesWhatCannotBeGiven) {
    findPieces(2);
    const std::int64_t all = copies(*client);
    EXPECT_EQ(give("amount", std::to_string(all)), "not that many to spare") << "one belongs to the picture";
    EXPECT_EQ(give("amount", "-1"), "not that many to spare");
    EXPECT_EQ(give("amount", "0"), "not that many to spare");
    EXPECT_EQ(give("recipient", client->id()), "no such player");
    EXPECT_EQ(give("recipient", "77777"), "no such player");
    EXPECT_EQ(give("rowKey", "1|7|0"), "no such piece");
    EXPECT_EQ(give("giftingType", "2"), "another puzzle is running");
    EXPECT_EQ(give("giftingType", "3"), "can't be given");
    // There is no row 4, and only the refusal matters here, not its wording.
    EXPECT_NE(give("giftingType", "4"), "");
    does(*other, "Block", client->id());
    EXPECT_EQ(give(), "one of them has blocked the other");
    does(*other, "Unblock", client->id());
    // None of the refusals above may have moved a copy on either side.
    EXPECT_EQ(copies(*client), all);
    EXPECT_EQ(copies(*other), 0);

    EXPECT_EQ(refusal("CollectionComplete", {{"collectionType", "1"}}), "");
    EXPECT_EQ(give("amount", std::to_string(all - 1)), "") << "a finished picture needs none";
}

TEST_F(FriendsTest, ANeighbourAsksInTheLobbyWhereThePlayerSeesIt) {
    std::string heard;
    // Collects the commands of the p2p frames one after another, so a second request would read
    // "FREQFREQ" and fail the comparisons below.
    const auto guest = server->chat().enter(
        [&](const std::string &frame) {
            if (const engine::Value message = engine::json::decode(frame); message["c"].text() == "p2p")
                heard += message["cmd"].text();
        },
        [] {});
    const std::string key(client->rows("personal").at("")["chat_key"].text());
    server->chat().hear(*guest, R"({"userId":")" + client->id() + R"(","key":")" + key + R"(","c":"auth"})");
    const auto openLobby = [&] { client->ask("Tournament1Sync"); };
    // Goes second by second, so that the chat gets its look at each of them, as it would while
    // time really passes.
    const auto wait = [&](int seconds) {
        for (; seconds > 0; --seconds) {
            skip(1);
            client->ask("MissionSync"); // other commands come before the chat looks
            server->chat().passTime();
        }
    };
    for (int wins = 0; wins < 10; ++wins)
        win(*client);
    openLobby();
    skip(day);
    wait(60);
    EXPECT_EQ(heard, "") << "the lobby isn't open";

    // A game takes the player out of the lobby, and its end doesn't bring him back: the second
    // wait is silent too, until the lobby is opened again.
    openLobby();
    client->ask("GameBefore");
    wait(60);
    client->report("GameAfterWin");
    wait(60);
    EXPECT_EQ(heard, "") << "the player is at the table";
    EXPECT_TRUE(client->rows("friends").empty());

    client->ask("GameBefore"); // the game is killed, and the next start opens the lobby
    // Reads the rows of this very answer, before the chat has had a look, since a toast must not
    // name a neighbour whose face the game doesn't have yet.
    const std::string rows = engine::json::encode(client->ask("Tournament1Sync")["ins"]);
    EXPECT_NE(rows.find("neighbours/"), std::string::npos) << "the face is there before the toast";
    wait(8);
    EXPECT_EQ(heard, "FREQ");
    EXPECT_EQ(client->rows("friends").size(), 1u);
    // The first request is still unanswered, and two days later that alone keeps a second one
    // away.
    skip(2 * day);
    openLobby();
    wait(60);
    EXPECT_EQ(heard, "FREQ") << "one at a time";
}
