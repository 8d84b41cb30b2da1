/*
 * Tests the counting of streaks without a table: progress through the two phases, the minimum
 * streak under undo, and the log sent to the server. begin() makes a manager whose opening card
 * has already ended an empty streak, and lay() adds cards to the current one.
 */
#include "game/scoring/StreakManager.h"

#include "tests/support/GameTest.h"

using namespace engine;

namespace {

// A manager alone: no table, no bar and no rewards.
class StreakManagerTest : public GameTest {
protected:
    void begin(int minimum, int phaseOne = 10, int phaseTwo = 25) {
        streaks = SceneObject::make("game")->add<StreakManager>();
        streaks->init(minimum, phaseOne, phaseTwo);
        streaks->streakEnd(); // the opening card
    }
    void lay(int cards) {
        while (cards-- > 0)
            streaks->cardPlayed();
    }

    Ref<StreakManager> streaks;
};

TEST_F(StreakManagerTest, ProgressCountsBothPhasesAndSurvivesEmptyOnes) {
    const std::tuple<int, int, int, float, float> cases[] = {
        {10, 25, 4, 0.4f, 0}, {10, 25, 10, 1, 0}, {10, 25, 15, 1.5f, 5.0f / 15}, {10, 25, 25, 2.5f, 1}, {0, 0, 3, 0, 0},
        {5, 5, 10, 2, 0},     {5, 2, 10, 2, 0}};
    for (const auto &[phaseOne, phaseTwo, cards, one, two] : cases) {
        begin(0, phaseOne, phaseTwo);
        lay(cards);
        EXPECT_FLOAT_EQ(streaks->streakOneProgress(), one) << cards;
        EXPECT_FLOAT_EQ(streaks->streakTwoProgress(), two) << cards;
    }
}

TEST_F(StreakManagerTest, AnUndoneDrawTakesBackOnlyTheGoalThatItCompleted) {
    begin(0);
    EXPECT_TRUE(streaks->minStreakCompleted());

    begin(8);
    lay(8);
    // The eight cards are laid, but the goal is marked as completed when the streak ends.
    EXPECT_FALSE(streaks->minStreakCompleted());
    streaks->streakEnd();
    lay(1);
    streaks->streakEnd();
    streaks->undoStreakEnd();
    streaks->setStreak();
    // The undone draw ended a streak of one card. The goal belongs to the draw before and stays.
    EXPECT_TRUE(streaks->minStreakCompleted());
    streaks->undoStreakEnd();
    EXPECT_EQ(streaks->streak(), 8);
    EXPECT_FALSE(streaks->minStreakCompleted());
    // This takes back one card, so the streak falls from 8 to 7, and the next card reaches the
    // goal again.
    streaks->setStreak();
    EXPECT_FALSE(streaks->checkMinStreak());
    lay(1);
    EXPECT_TRUE(streaks->checkMinStreak());
}

TEST_F(StreakManagerTest, LogsEachLongStreakOnce) {
    enter();
    begin(0);
    lay(9);
    streaks->streakEnd();
    lay(12);
    streaks->streakEnd();
    streaks->undoStreakEnd();
    lay(2);
    streaks->streakEnd();
    player.step(2);
    // Nine cards are too few for the log. The 12 are sent when their streak ends, and after the
    // undo the same streak is not sent again, though it has grown to 14.
    EXPECT_EQ(server.count("GameStreakLog"), 1);
    EXPECT_EQ(server.parameter("GameStreakLog", "length"), "12");

    lay(15);
    streaks->logStreak();
    // The ember arrives after the streak was closed and must not bring it back to life.
    streaks->onStreakAnimationComplete(1.5f, 0.3f); // the last card's ember
    player.step(2);
    EXPECT_EQ(server.parameter("GameStreakLog", "length"), "15");
    EXPECT_EQ(streaks->longestStreak(), 15);
    EXPECT_EQ(streaks->streak(), 0);
}

} // namespace
