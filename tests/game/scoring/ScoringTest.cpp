/*
 * Tests how played cards turn into points and how the streak drives the counter, the fire bar and
 * the bull. Each test plays on a staged table and reads the score from the ScoreManager or the
 * displays from the scene. Embers fly from a card to the bar and arrive after the play, so several
 * tests draw or undo while one is under way, and the displays must then follow the streak as it is
 * by now.
 */
#include "contract/Currency.h"
#include "data/markup/Amounts.h"
#include "data/markup/MarrowenMLNode.h"
#include "engine/draw/Image.h"
#include "engine/motion/clips/AnimationController.h"
#include "engine/object/Scene.h"
#include "engine/value/ValueList.h"
#include "game/cards/DrawPile.h"
#include "game/cards/PlayCard.h"
#include "game/cards/PlayPile.h"
#include "game/scoring/ScoreManager.h"
#include "game/scoring/StreakManager.h"
#include "game/table/MoveHistory.h"
#include "tests/support/StagedGameTest.h"

using namespace engine;

namespace {

constexpr int minimumStreak = 912, longStreak = 918;

class ScoringTest : public StagedGameTest {
protected:
    static Ref<ScoreManager> score() { return Game::Context<ScoreManager>(); }
    static float filled(std::string_view bar) { return Scene::find(bar)->component<Image>()->fillAmount(); }
    static std::string_view bull() { return Scene::find("bull")->component<AnimationController>()->state(); }
    void undo() {
        game()->moveHistory()->undoMove();
        // Gives the displays time to settle, as they follow the undone move with a delay.
        perform("wait 1.2");
    }
};

TEST_F(ScoringTest, TheCounterShowsTheMinimumAsReachedWhenTheLastCardReachesIt) {
    deal(minimumStreak);
    perform("play 7; wait 1; expect barMinStreakText 7/8; tap card9; wait 0.6; until reached 0.1");
}

TEST_F(ScoringTest, PointsThatACardBringsAsItsGiftCount) {
    deal(longStreak);
    const ValueMap points = Helpers::AmountToken("currencies", Currency::TournamentPoints, 50);
    game()->playPile()->checkPlayable()->addReward(MarrowenML::Make(ValueList({points})));
    perform("play 1; wait 3");
    // The card brings its usual 100 and the 50 of its gift.
    EXPECT_EQ(score()->score(), 150);
}

TEST_F(ScoringTest, APlayScoresWithTheBonusOfItsStreakAndUndoTakesThatBack) {
    deal(longStreak);
    setCell("streak_bonus", 3, "xp_bonus", 2.5);
    setCell("streak_bonus", 5, "xp_bonus", 1); // the largest counts, not the last
    perform("play 2");
    EXPECT_EQ(score()->score(), 200);
    // From the third card on 2.5 per cent are added, and 102.5 counts as 102: 200 + 3 * 102 = 506.
    // Were the last bonus to count, the fifth card would bring 101.
    perform("play 3; wait 1; expect scoreText 506");
    score()->givePoints(700); // such as those of a quick draw
    undo();
    // 506 + 700 - 102 = 1104: the undo takes back what its own card brought and leaves the other
    // points alone.
    perform("expect scoreText 1,104; expect barMinStreakText 4");
    score()->startDoubleXp();
    score()->givePoints(46);
    // The whole score is doubled, with the points from before startDoubleXp: 2 * (1104 + 46).
    EXPECT_EQ(score()->scoreWithDouble(), 2300);
}

TEST_F(ScoringTest, TheCounterShowsTheGoalUntilItIsReachedAndAgainAfterAnUndo) {
    enterLobby(minimumStreak);
    setCell("levels", minimumStreak, "min_streak", 3);
    perform("tap buttonPlay; play 2; wait 1; expect barMinStreakText 2/3; play 1; wait 1; until reached");
    game()->drawPile()->drawCard();
    // The draw ends the streak, but a goal once reached stays reached.
    perform("wait 1; expect barMinStreakText 0; until reached");
    undo();
    // The first undo takes back the draw, the second the third card, and with it the goal.
    undo();
    perform("expect barMinStreakText 2/3; gone reached");
}

TEST_F(ScoringTest, BarAndBullFollowTheStreakAndALateEmberDoesNotRefillThem) {
    deal(longStreak);
    perform("play 10; wait 1");
    EXPECT_EQ(bull(), "fuming");
    undo();
    EXPECT_EQ(bull(), "calm");
    // Nine cards of the ten in the first phase.
    EXPECT_FLOAT_EQ(filled("fillOne"), 0.9f);
    perform("play 3; wait 1");
    EXPECT_GT(filled("fillTwo"), 0);
    perform("play 1");
    // Drawn while the last card's ember is still flying. When it lands, the streak is over and
    // both bars must stay empty.
    game()->drawPile()->drawCard();
    perform("wait 2.5");
    EXPECT_EQ(filled("fillOne") + filled("fillTwo"), 0);
    EXPECT_EQ(bull(), "calm");
}

TEST_F(ScoringTest, ALateEmberDoesNotEmptyTheBarOfAStreakThatIsBack) {
    deal(minimumStreak);
    // Both undos follow card5 at once, so its ember and the end of the streak are out of date when
    // the bar hears of them. The streak is back at 3 of 10.
    perform("play 3; wait 1; tap buttonDraw; wait 1; tap card5; tap buttonUndo; tap buttonUndo; wait 2");
    EXPECT_FLOAT_EQ(filled("fillOne"), 0.3f);
}

TEST_F(ScoringTest, LockedRewardsOpenDuringTheGame) {
    enterLobby(longStreak);
    setCell("feature_unlocks", 2, "req_ml",
            R"([{"type":"cell","rowSet":"currencies","rowKey":"4","column":"amount","operator":">=","target":"1"}])");
    perform("tap buttonPlay; play 0");
    tapRun(1, 11);
    perform("wait 1; expect barMinStreakText 11");
    // Eleven cards are past the first threshold, but the reward was locked when the streak crossed
    // it.
    EXPECT_EQ(Game::Context<StreakManager>()->streakOneCount(), 0);
    (*Game::Me())["currencies"]->getOrCreate({4})->set("amount", 1);
    tapRun(12, 25);
    perform("until sharedStampedeBegin");
    EXPECT_TRUE(Game::Context<StreakManager>()->streakTwoReached());
}

} // namespace
