/*
 * Compares the server's check of a level with the game itself, on random layouts of two rounds. A
 * layout is played out with as many wild cards as it takes, and the server must name an obstacle
 * exactly when cards remain that cannot be played.
 */
#include "core/values/Chance.h"
#include "gameserver/rules/Layout.h"
#include "tests/game/RulesTest.h"

using namespace engine;

namespace {

ValueList randomRound() {
    ValueList cards;
    // Two keys and one lock in random places: a key that lies under the lock can make a round
    // impossible.
    for (const Trap trap : {Trap::Key, Trap::Key, Trap::Lock, Trap::Horse, Trap::None, Trap::None, Trap::None})
        cards.add(ValueMap{{"x", Helpers::Random(-700, 700) / 2.0},
                           {"y", Helpers::Random(-400, 400) / 2.0},
                           {"z", Helpers::Random(0, 4)},
                           {"rot", Helpers::Random(0, 360)},
                           {"cardNum", 0},
                           {"face_down", 0},
                           {"trap", int(trap)}});
    return cards;
}

// With wild cards enough.
bool canBeCleared(TestGame &game) {
    // Settling comes before each look, so that locks have opened and the next round is laid.
    for (game.settle(); !game.isCleared(); game.settle()) {
        const auto card = game.playArea().checkPlayable(Rank::Wild);
        if (!card)
            return false;
        game.playFromPanel(Rank::Wild);
        card->cardTapped();
    }
    return true;
}

using ApprovableLevelsTest = RulesTest;

TEST_F(ApprovableLevelsTest, AreThoseThatAPlayerCanClear) {
    int cleared = 0;
    constexpr int games = 300;
    for (int number = 0; number < games; ++number) {
        const std::string layout = json::encode(ValueMap{{"rounds", ValueList{randomRound(), randomRound()}}});
        TestGame game({layout, 5});
        game.start();
        const bool isCleared = canBeCleared(game);
        const std::string obstacle = gameserver::obstacleToApproval({{"layout", layout}, {"face_down_stack", 5}});
        ASSERT_EQ(obstacle.empty(), isCleared) << obstacle << layout;
        cleared += isCleared;
    }
    // Guards the test itself: with 300 games, 31 to 269 must be clearable, or the comparison would
    // say little about one of the two answers.
    EXPECT_TRUE(cleared > games / 10 && cleared < games * 9 / 10) << cleared;
}

} // namespace
