/*
 * Collects the pieces of a daily puzzle and checks its rewards, the club points it brings and the
 * pieces that neighbours give in the club's chat. Pieces come from games by way of
 * findAllPieces(), or from a line said through tellClub() after enterClub(). Passing the end of a
 * run with skip() and then making a request settles the puzzle, and a whole one that was not
 * claimed is paid by letter. The constructor starts the server, so a test with other tables has to
 * start it again.
 */
#include "tests/gameserver/town/TownFixture.h"

#include <set>

namespace {

// The same puzzle of two pieces every day, alone on its page.
class PuzzlesTest : public TownFixture {
protected:
    PuzzlesTest() {
        // Collection 2 has no line here, so claiming it is refused as not running.
        table("calendar", "id|type|subtype|from|every|lasts\n1|4|1|2020-01-01|1 day|1 day\n"
                          "2|1|1|2020-01-03|1 week|1 week");
        table("collections", "id|collection_group|piece_count|payout\n1|1|2|gives 100 gems\n2|2|2|gives 1 gem");
        table("collection_groups", "id|active|payout\n1|1|gives 7 gems");
        start();
    }
    std::int64_t copies(int index) {
        return client->number("collection_pieces", "1|" + std::to_string(index) + "|0", "amount");
    }
    std::int64_t gems() { return client->number("currencies", "1", "amount"); }
    // The game's prize leaves a conversion waiting, and converting it gives one piece. It may be
    // one that the player has already, so this goes on until both are there, and spare copies add
    // up. A failed assertion leaves just this method, not the test that called it.
    void findAllPieces() {
        while (copies(0) == 0 || copies(1) == 0) {
            client->ask("GameBefore");
            client->ask("GamePhase1Prize", {{"rewardType", "1"}});
            const int index = int(client->ask("CollectionConvert", conversion)["itemIndex"].integer());
            ASSERT_GT(copies(index), 0);
        }
    }

    // The chat key is read after joining, and the guest has to identify itself with it before it
    // can speak for the player. Incoming frames with the command MSG are counted in toasts.
    void enterClub() {
        ASSERT_EQ(refusal("AllianceJoin", {{"allianceId", "1"}, {"passcode", ""}}), "");
        guest = server->chat().enter(
            [this](const std::string &frame) { toasts += engine::json::decode(frame)["cmd"].text() == "MSG"; }, [] {});
        const std::string key(client->rows("personal").at("")["chat_key"].text());
        server->chat().hear(*guest, R"({"userId":")" + client->id() + R"(","key":")" + key + R"(","c":"auth"})");
    }
    // The line goes into the JSON unescaped, so it must not contain quotation marks or
    // backslashes.
    void tellClub(const std::string &line) {
        server->chat().hear(*guest, R"({"room":"club_1","c":"speak","body":")" + line + "\"}");
    }

    std::shared_ptr<gameserver::Chat::Guest> guest;
    int toasts = 0; // of letters
    const Client::Fields conversion{{"collectionConversionType", "1"}};
    const Client::Fields puzzle{{"collectionType", "1"}};
    const Client::Fields page{{"collectionGroupType", "1"}};
};

} // namespace

TEST_F(PuzzlesTest, PuzzleAndPagePayOnceAndOnlyWhenWhole) {
    const std::int64_t before = gems();
    EXPECT_EQ(refusal("CollectionComplete", puzzle), "pieces are missing");
    EXPECT_EQ(refusal("CollectionComplete", {{"collectionType", "2"}}), "no such event is running");
    EXPECT_EQ(refusal("CollectionGroupClaim", page), "not reached");
    findAllPieces();
    EXPECT_EQ(refusal("CollectionConvert", conversion), "nothing is waiting");
    const std::int64_t pieces = copies(0) + copies(1);
    EXPECT_EQ(client->ask("CollectionComplete", puzzle)["paid"].list().size(), 1);
    // Completing takes one copy of each piece and leaves the spare ones.
    EXPECT_EQ(copies(0) + copies(1), pieces - 2);
    findAllPieces();
    EXPECT_EQ(refusal("CollectionComplete", puzzle), "claimed already");
    EXPECT_EQ(refusal("CollectionGroupClaim", page), "");
    EXPECT_EQ(refusal("CollectionGroupClaim", page), "claimed already");
    // The puzzle pays 100 and its page 7. The refused claims add nothing.
    EXPECT_EQ(gems(), before + 107);

    skip(day);
    client->ask("Null");
    EXPECT_EQ(client->number("collections", "1", "event_completion_count"), 0);
    // The pieces found after the first claim were kept, so the puzzle of the next day is whole at
    // once.
    EXPECT_EQ(refusal("CollectionComplete", puzzle), "");
    EXPECT_EQ(client->number("personal", "", "puzzle_streak"), 2);
    // Two days on, one day lies between without a puzzle, so the streak begins again at 1.
    skip(2 * day);
    client->ask("Null");
    findAllPieces();
    client->ask("CollectionComplete", puzzle);
    EXPECT_EQ(client->number("personal", "", "puzzle_streak"), 1);
}

TEST_F(PuzzlesTest, AWholePuzzleThatWasNotClaimedInTimeComesByLetter) {
    findAllPieces();
    const std::int64_t before = gems();
    skip(day);
    client->ask("MessagesSync");
    ASSERT_EQ(client->rows("messages").size(), 1);
    EXPECT_EQ(client->number("collections", "1", "completions"), 1);
    // The letter has arrived but was not opened, so the gems are not there yet.
    EXPECT_EQ(gems(), before);
}

TEST_F(PuzzlesTest, AMembersPuzzleScoresForTheClub) {
    findAllPieces();
    EXPECT_TRUE(client->ask("CollectionComplete", puzzle)["clubPoints"].isNone());
    skip(day);
    for (int game = 0; game < 8; ++game)
        win(*client);
    ASSERT_EQ(refusal("AllianceJoin", {{"allianceId", "1"}, {"passcode", ""}}), "");
    findAllPieces();
    const std::int64_t before = leaders(1)["me"]["score"].integer();
    const engine::Value answer = client->ask("CollectionComplete", puzzle);
    EXPECT_EQ(answer["clubPoints"].integer(), 50);
    // The puzzle completed before joining is not counted for the club.
    EXPECT_NE(engine::json::encode(answer).find(R"("puzzle_completed_count":1)"), std::string::npos);
    EXPECT_EQ(leaders(1)["me"]["score"].integer(), before + 50);
}

TEST_F(PuzzlesTest, APuzzlePaidByLetterScoresUnlessItsClubWeekIsOver) {
    ASSERT_EQ(refusal("AllianceJoin", {{"allianceId", "1"}, {"passcode", ""}}), "");
    findAllPieces();
    skip(day);
    // A remainder of 50 therefore comes from the player's puzzle.
    EXPECT_EQ(leaders(1)["me"]["score"].integer() % 100, 50); // the neighbours score in hundreds
    findAllPieces();
    skip(7 * day);
    EXPECT_EQ(leaders(1)["me"]["score"].integer() % 100, 0);
    // The second puzzle was paid after its week had ended. Had it scored there, the remainder
    // would be 100 % 100 = 0, and had it scored in the new week, the line above would find 50.
    EXPECT_EQ(leaders(1, 1)["me"]["score"].integer() % 100, 50);
    EXPECT_EQ(client->number("collections", "1", "completions"), 2);
}

TEST_F(PuzzlesTest, NeighboursInTheClubGiveMissingPiecesWhenAsked) {
    // With twenty pieces the few given ones cannot complete the puzzle and be used up.
    table("collections", "id|collection_group|piece_count|payout\n1|1|20|gives 100 gems");
    start();
    enterClub();
    // Lets time pass and lists the pieces owned, such as "0x1 2x1 " for one copy each of A1 and
    // C1.
    const auto found = [&](double seconds) {
        skip(seconds);
        client->ask("MessagesSync");
        server->chat().passTime(); // it tells of a letter that a request has brought a moment ago
        std::string pieces;
        for (int index = 0; index < 20; ++index)
            if (const std::int64_t owned = copies(index))
                pieces += std::to_string(index) + "x" + std::to_string(owned) + " ";
        return pieces;
    };
    EXPECT_EQ(found(hour), "");
    tellClub("I need A1, B1. BB2 or 1C1 is no piece");
    tellClub("A1!");
    // The pieces come one by one: nothing after 20 seconds, A1 by 45, and B1 within the hour.
    // Asking for A1 twice brings it once.
    EXPECT_EQ(found(20), "");
    EXPECT_EQ(found(25), "0x1 ");
    EXPECT_EQ(found(hour), "0x1 1x1 ");
    // A1 was given already, and C1 is the third gift of this run, so D1 and E1 are left out.
    tellClub("And A1, C1, D1, E1");
    EXPECT_EQ(found(hour), "0x1 1x1 2x1 ") << "as many as the setting says";
    std::set<std::int64_t> givers;
    for (const auto &[id, letter] : client->rows("messages"))
        givers.insert(letter["sender"].integer());
    EXPECT_EQ(givers.size(), 3u);
    EXPECT_EQ(toasts, 3);

    skip(day);
    tellClub("D1, please");
    EXPECT_EQ(found(hour), "0x1 1x1 2x1 3x1 ") << "it is another run";
}

TEST_F(PuzzlesTest, APieceGivenBeforeTheEndCompletesThePuzzle) {
    enterClub();
    // The request comes 100 seconds before the run ends, and the next visit 100 seconds after. The
    // gifts must be booked in the old run before it is settled, or the puzzle would count as
    // incomplete.
    skip(16 * hour - 100);
    tellClub("A1, B1");
    skip(200);
    client->ask("MessagesSync");
    EXPECT_EQ(client->number("collections", "1", "completions"), 1);
    EXPECT_EQ(client->rows("messages").size(), 3u) << "one from each neighbour, and the reward";
}

TEST_F(PuzzlesTest, NothingComesFromANeighbourWhoWasBlockedMeanwhile) {
    enterClub();
    tellClub("A1, B1");
    // The neighbours are blocked after the request but before their answers are due. In the test
    // above the same wait was long enough for both pieces, so here the block is what stops them.
    for (const auto [id, neighbour] : server->tables().rows("neighbours"))
        ASSERT_EQ(refusal("FriendListBlock", {{"userId", std::string(id)}}), "");
    skip(200);
    client->ask("MessagesSync");
    EXPECT_EQ(copies(0) + copies(1), 0);
    EXPECT_TRUE(client->rows("messages").empty());
}
