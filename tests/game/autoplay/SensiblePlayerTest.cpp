/*
 * Asks SensiblePlayer for its next move on tables with known draws, or lets it play a game to the
 * end, and compares the choice or the result.
 */
#include "game/autoplay/SensiblePlayer.h"

#include "tests/game/RulesTest.h"

namespace {

class SensiblePlayerTest : public RulesTest {
protected:
    SensiblePlayer::Move move() { return SensiblePlayer::choose(table(), pile(), deck()); }
};

TEST_F(SensiblePlayerTest, BeginsTheLongestRunThatItCanSee) {
    begin({{4, 0}, {6, 1}, {7, 2, Trap::BalloonUp}, {6, 3, Trap::BalloonUp}}, {5});
    EXPECT_EQ(move().card, cards[1]); // the 6 of the balloon is a 7 by then, and the 7 a 9

    for (const bool hidden : {false, true}) {
        // Face up, the 6 leads on to the 7 below it, while the 4 uncovers a useless 12. Face down,
        // both runs look one card long.
        begin({{12, 0, Trap::None, hidden}, {4, 0}, {7, 1, Trap::None, hidden}, {6, 1}}, {5});
        EXPECT_EQ(move().card, cards[hidden ? 1 : 3]);
    }
}

TEST_F(SensiblePlayerTest, WaitsForALockBeforeItDrawsAndGivesUpOnAnEmptyDeck) {
    begin({{2, 0, Trap::Key}, {3, 1, Trap::Lock}, {9, 2}}, {1, 5});
    tap(0);
    game->pass(1.5f);
    EXPECT_EQ(move().kind, SensiblePlayer::Move::Wait);
    EXPECT_FALSE(game->playSensibly());
    // The lock opened and the 3 went onto the 2; the last draw, 5, doesn't fit the 9.
    EXPECT_EQ(table().playCardCount(), 1);
    EXPECT_EQ(move().kind, SensiblePlayer::Move::GiveUp);
}

TEST_F(SensiblePlayerTest, AClearedTableWinsOnlyWithTheMinimumStreak) {
    for (const int goal : {2, 3}) {
        // 2 and 3 follow the opening 1, then the 8 must be drawn for the 9, so the best streak is
        // 2.
        begin({layoutOf({{{2, 0}, {3, 1}, {9, 2}}}), 2, {1, 8}, RuleSet::Default, goal});
        EXPECT_EQ(game->playSensibly(), goal == 2);
        EXPECT_TRUE(game->isCleared());
    }
}

} // namespace
