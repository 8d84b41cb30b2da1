/*
 * Plays through the special cards: balloons, keys and locks, horses and shots. Each test lays a
 * small table, makes moves in a fixed order and looks at the cards themselves after plays and
 * undos. Time matters for locks, so those tests either pass seconds or let the game settle.
 */
#include "tests/game/RulesTest.h"

namespace {

using TrapsTest = RulesTest;
using enum Trap;

TEST_F(TrapsTest, BalloonsDriftWithPlaysAndDrawsAndBackWithTheirUndo) {
    begin({{1, 0, BalloonDown, true}, {9, 0}, {13, 1, BalloonUp}, {2, 2}}, {1, 3});
    const auto balloons = [&] { return std::pair(cards[0]->rank(), cards[2]->rank()); };
    tap(3);
    // Ranks wrap at both ends: down from 1 is 13, up from 13 is 1.
    EXPECT_EQ(balloons(), std::pair(13, 1));
    draw();
    EXPECT_EQ(balloons(), std::pair(12, 2));
    ASSERT_TRUE(tap(2));
    // The played balloon keeps the 2 it was played with, while the other drifts on.
    EXPECT_EQ(balloons(), std::pair(11, 2));
    undo();
    EXPECT_EQ(balloons(), std::pair(12, 2));
    undo();
    undo();
    // Cards from the panel move no balloon; both stand at their first ranks after three undos.
    game->playFromPanel(5);
    game->playFromPanel(Rank::Wild);
    EXPECT_EQ(balloons(), std::pair(1, 13));
}

TEST_F(TrapsTest, TheLastKeyOpensTheLocksAndItsUndoClosesThem) {
    begin({{2, 0, Key}, {3, 1, Key}, {4, 2, Lock}, {9, 3}}, {1});
    tap(0);
    EXPECT_FALSE(tap(1)) << "the table waits for the key";
    undo();
    EXPECT_EQ(pile().topRank(), 2) << "and so does undo";
    game->settle();
    // One key is still on the table, so the lock stays shut.
    EXPECT_TRUE(cards[2]->hasClosedLock());

    tap(1);
    game->pass(2.4f);
    EXPECT_FALSE(tap(2));
    undo(); // a moment before it opens
    game->settle();
    EXPECT_TRUE(cards[2]->hasClosedLock());

    tap(1);
    game->settle();
    EXPECT_TRUE(tap(2));
    undo();
    EXPECT_TRUE(tap(2)) << "it comes back open";
}

TEST_F(TrapsTest, AKeyThatEndsARoundOpensNothingInTheNext) {
    begin({layoutOf({{{2, 0, Key}}, {{9, 0, Key}, {3, 1, Lock}}}), 1, {1}});
    tap(0);
    game->settle();
    // Read from the table again, because cards still holds the first round.
    EXPECT_TRUE(table().playCards()[1]->hasClosedLock());
    EXPECT_TRUE(table().takesTaps());
}

TEST_F(TrapsTest, BothPlaysOfAHorseAreUndoneOneByOne) {
    begin({{9, 0, None, true}, {2, 0, Horse, true}, {3, 1}}, {1});
    for (int turn = 0; turn < 2; ++turn) {
        ASSERT_TRUE(tap(1) && tap(2));
        // After its first play the horse card still lies on the 9 and covers it.
        EXPECT_FALSE(cards[0]->playable());
        ASSERT_TRUE(tap(1));
        EXPECT_EQ(table().playCardCount(), 1);

        undo();
        EXPECT_TRUE(cards[1]->checkPlayable(3));
        // One undo brings the card back as it was between its plays, without its horse.
        EXPECT_FALSE(cards[1]->carriesHorse() || cards[0]->showsFace());
        undo();
        undo();
        EXPECT_TRUE(cards[1]->carriesHorse() && cards[1]->showsFace() && cards[1]->checkPlayable(1));
        EXPECT_EQ(table().playCardCount(), 3);
    }
}

TEST_F(TrapsTest, ShotsTakeOpenCardsPastThePileAndLapseWhenOnlyLocksAreLeft) {
    begin({{5, 0}, {7, 0, Horse}, {9, 1, Lock}}, {1});
    int ends = 0;
    table().onShootingEnded.listen(engine::nobody, [&] { ++ends; });
    game->onGunShotUsed.raise(5);
    // A covered or locked card costs no shot, and the horse takes two. Once the 5 is gone only the
    // lock is left, and the 2 remaining shots lapse.
    for (const auto &[card, shotsLeft, cardsLeft] :
         {std::tuple{0u, 5, 3}, {2u, 5, 3}, {1u, 4, 3}, {1u, 3, 2}, {0u, 0, 1}}) {
        EXPECT_FALSE(tap(card));
        EXPECT_EQ(table().pendingShots(), shotsLeft);
        EXPECT_EQ(table().playCardCount(), cardsLeft);
    }
    EXPECT_EQ(ends, 1);
    EXPECT_FALSE(game->moveHistory().canUndo());
}

} // namespace
