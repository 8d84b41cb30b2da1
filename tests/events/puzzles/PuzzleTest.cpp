/*
 * Plays the picture puzzle from winning pieces to claiming the finished picture, with the
 * exchange, gifts, the book and the change to the next puzzle. Won pieces wait as an amount of
 * currency 7 until an exchange turns them into rows of collection_pieces, and the tests compare
 * both sides. A piece is addressed by its index, which runs along rows of five: C2 is 5 + 2 = 7,
 * D3 is 10 + 3 = 13 and A4 is 15.
 */
#include "events/puzzles/Puzzle.h"
#include "data/rows/MarrowenAuthority.h"

#include "contract/Currency.h"
#include "data/markup/MarrowenMLNode.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/Texture.h"
#include "engine/object/Scene.h"
#include "events/puzzles/ChickletPuzzlePieceExtra.h"
#include "events/puzzles/ModalPuzzleBook.h"
#include "events/puzzles/ModalPuzzleReward.h"
#include "events/puzzles/PuzzleMask.h"
#include "events/puzzles/SharedPuzzleExchange.h"
#include "tests/support/StagedGameTest.h"

using namespace engine;

namespace {

constexpr int wildHorses = 306;

// The player lacks C2, D3 and A4, and has copies of B1, A2, C3 and E4 to spare.
class PuzzleTest : public StagedGameTest {
protected:
    PuzzleTest() {
        // Monday noon; the tests that skip hours count from here to the end of this puzzle.
        perform("options --template contexts/contextMain --player puzzler --time 2027-03-01T12:00; until buttonPlay");
    }
    // Adds up the amounts, so spare copies count as well, unlike the number of places filled.
    int piecesHeld() {
        int sum = 0;
        for (int index = 0; index < 20; ++index)
            sum += held("collection_pieces", "306|" + std::to_string(index) + "|0");
        return sum;
    }
};

} // namespace

TEST_F(PuzzleTest, TheClubIsAskedForTheFirstMissingPiecesByColumn) {
    const Puzzle puzzle(*Puzzle::RunningEvent());
    EXPECT_EQ(puzzle.listMissing(9), " A4, C2, D3.");
    // The limit takes the first missing pieces by index, 7 and 13, and only then are they ordered
    // by column. Ordering first would give A4 and C2.
    EXPECT_EQ(puzzle.listMissing(2), " C2, D3.");
    EXPECT_EQ(puzzle.listMissing(0), "");
}

TEST_F(PuzzleTest, AMaskIsSharedAndFreedWithItsLastView) {
    auto mask = PuzzleMask::GetMask(0b101);
    EXPECT_EQ(PuzzleMask::GetMask(0b101), mask);
    // Only a weak pointer remains after the release, so it expires if nothing else, such as a
    // cache, still owns the mask.
    const std::weak_ptr<PuzzleMask> watched = mask;
    mask = nullptr;
    EXPECT_TRUE(watched.expired());
}

TEST_F(PuzzleTest, AMaskIsPreparedAPieceAtATime) {
    // Each call prepares one more piece and returns true once none is left, hence two refusals for
    // three bits.
    constexpr int missing = 1 << 7 | 1 << 13 | 1 << 15; // which the lobby's board hasn't read
    EXPECT_FALSE(PuzzleMask::Prepare(missing));
    EXPECT_FALSE(PuzzleMask::Prepare(missing));
    EXPECT_TRUE(PuzzleMask::Prepare(missing));
}

TEST_F(PuzzleTest, TheShapesOfAllPiecesLeaveNoGap) {
    // Sets bits 0 to 19, one for each piece. Any seam between two shapes would lower the count of
    // full bytes below 262144.
    const Pixels whole = PuzzleMask::GetMask((1 << 20) - 1)->sprite()->texture->read();
    EXPECT_EQ(std::ranges::count(whole.bytes, 255), 512 * 512);
}

TEST_F(PuzzleTest, TheExchangeRevealsEveryWaitingPiece) {
    const int before = piecesHeld();
    // All nine waiting pieces must be shown within the 5.5 seconds before the exchange is gone.
    perform("own currencies 7 9; until sharedPuzzleExchange; gone sharedPuzzleExchange 5.5");
    EXPECT_EQ(held("currencies", "7"), 0);
    EXPECT_EQ(piecesHeld(), before + 9);
    perform("expect sharedPuzzleLobby " + std::to_string(Puzzle(wildHorses).found()) + " pieces");
}

TEST_F(PuzzleTest, PiecesThatAreWonBeforeThePuzzlesOpenWaitUntilThen) {
    const auto comes = [&] {
        return stage.driver().stepUntil([] { return Scene::first<SharedPuzzleExchange>().exists(); }, 3);
    };
    // Locks the puzzles behind 999 wins, which this player doesn't have, so the two pieces may not
    // open an exchange.
    setCell("feature_unlocks", 26, "req_ml",
            R"([{"type":"cell","rowSet":"stats","rowKey":"wins","column":"c","operator":">=","target":"999"}])");
    perform("own currencies 7 2");
    EXPECT_FALSE(comes());
    setCell("feature_unlocks", 26, "req_ml", "[]");
    // The amount changes once more after the lock is lifted, from 2 to 3, and now the exchange
    // must come.
    perform("own currencies 7 3");
    EXPECT_TRUE(comes());
}

TEST_F(PuzzleTest, ARefusedExchangeLeavesAndKeepsThePieces) {
    // The last half second shows that the failed exchange doesn't start again at once; the two
    // pieces stay in the currency for a later try.
    perform("network refusing; own currencies 7 2; until sharedPuzzleExchange; gone sharedPuzzleExchange 4; wait 0.5");
    EXPECT_FALSE(Scene::first<SharedPuzzleExchange>());
    EXPECT_EQ(held("currencies", "7"), 2);
}

TEST_F(PuzzleTest, TheLastPiecesMayComeWhileItsPageIsOpen) {
    // Seventeen of the twenty places are filled, so piece 7 makes it 18 while the page is open,
    // and the next two bring the claim button.
    perform("tap buttonPuzzle; wait 1; own collection_pieces 306|7|0 1; wait 0.1; expect modalPuzzle/found 18/20");
    perform("own collection_pieces 306|13|0 1; own collection_pieces 306|15|0 1; tap modalPuzzle/claim");
    perform("until modalPuzzleReward/claim");
}

TEST_F(PuzzleTest, AGivenPieceIsOnlyShown) {
    int calls = 0;
    Puzzle(wildHorses).piece(0)->set("amount", 2);
    // The callback must run exactly once, after the exchange has left, so the count is read a
    // second later.
    SharedPuzzleExchange::MakeAnimationOnly([&] { ++calls; }, wildHorses, 0);
    perform("wait 2.3");
    const auto cells = Scene::first<SharedPuzzleExchange>()->object().componentsBelow<ChickletPuzzlePieceExtra>();
    EXPECT_EQ(cells.size(), 5);
    perform("gone sharedPuzzleExchange; wait 1");
    EXPECT_EQ(calls, 1);
    EXPECT_EQ(piecesHeld(), 22);
}

TEST_F(PuzzleTest, AGiftIsAnnouncedOnlyWhenTheServerHasTakenIt) {
    const auto give = [this] {
        perform("tap extras/B1; tap modalConfirm/callbackOkay; wait 1");
        // The neighbour's name is filled in by hand, because the message about the gift has to
        // show it. The choice is then reported directly to the piece, in place of a tap on a list.
        const auto neighbour = Game::Me()->authority().get<User>("1");
        (*neighbour)["users"]->getOrCreate({})->set("name", "Maybelle");
        Scene::find("B1")->component<ChickletPuzzlePieceExtra>()->onSelect(*neighbour);
    };
    // The first try is refused, and must end in an error instead of the announcement.
    perform("tap buttonPuzzle; wait 1; network refusing");
    give();
    perform("wait 1; expect modalMessage wrong; tap modalMessage/okay; network good");
    Puzzle(wildHorses).piece(1)->set("amount", 1);
    give();
    perform("wait 1; expect modalMessage Your gift for Maybelle is on its way: B1!; gone B1");
}

TEST_F(PuzzleTest, TheBookTurnsTwoPagesAtATime) {
    // Adds three puzzles to the two that exist. Five make three openings of the book, and the last
    // has only a left page, so its right prize must be gone.
    for (const int id : {3, 4, 5})
        TypeSelect::append(
            "collection_groups",
            {{std::to_string(id),
              ValueMap{{"id", id}, {"active", 1}, {"name", "P" + std::to_string(id)}, {"payout", "[]"}}}});
    ModalPuzzleBook::Make();
    perform("wait 1; expect previous disabled; tap next; expect left P3; expect right P4");
    perform("tap next; expect left P5; expect next disabled; gone right/prize");
    perform("tap previous; expect left P3; tap previous; expect left Around Town; expect previous disabled");
}

TEST_F(PuzzleTest, ARewardWithNothingToFlyStillCloses) {
    // An empty reward gives the animation nothing to move, and the dialog must still reach its
    // claim button and close.
    ModalPuzzleReward::Make(1, MarrowenML::Make(ValueList()), true);
    perform("wait 3.5; expect description Around Town; tap modalPuzzleReward/claim; gone modalPuzzleReward");
}

TEST_F(PuzzleTest, TheLobbyGoesOnToTheNextPuzzle) {
    // 58 hours lead to Wednesday 22:00, and two more to midnight, where the lobby has to change
    // from the old puzzle to the next while it is open.
    perform("skip 58h; restart; until sharedPuzzleLobby/StateInProgress; skip 2h; until StateTurnOver");
    perform("until sharedPuzzleLobby/StateInProgress 90; expect sharedPuzzleLobby 0 pieces");
}

TEST_F(PuzzleTest, AClaimThatComesTooLateLosesNothing) {
    for (const char *index : {"7", "13", "15"})
        perform(std::string("own collection_pieces 306|") + index + "|0 1");
    // The claim button is already on the page when 60 hours pass and the puzzle ends, so the tap
    // comes after the end. The completion must be recorded all the same.
    perform("tap sharedPuzzleLobby/ready; until modalPuzzle/claim; skip 60h; tap modalPuzzle/claim; wait 2");
    perform("row collections 306 completions = 1; expect modalPuzzle StateComplete; tap buttonBack; gone modalPuzzle");
}

TEST_F(PuzzleTest, TheExchangeGoesOnWhenTheNetworkIsBack) {
    // With no network at all the exchange waits behind the error dialog, unlike a refusal, which
    // ends it. Trying again finishes the same exchange and brings the total to 24.
    perform("network gone; own currencies 7 2; until modalConnectionError 90; wait 1; network good");
    perform("tap modalConnectionError/retry; gone sharedPuzzleExchange 20");
    EXPECT_EQ(piecesHeld(), 24);
}
