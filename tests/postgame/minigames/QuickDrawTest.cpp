/*
 * Opens the shooting panel with a number of targets, fires by script or at a measured distance,
 * and checks prizes, coins, points and the callback at the end. open must come before fireAt,
 * because it fills the panel and the list of targets that fireAt uses. expectEnd waits until the
 * panel has gone and expects a single callback.
 */
#include "engine/object/Scene.h"
#include "game/powerups/PowerupManager.h"
#include "game/scoring/ScoreManager.h"
#include "postgame/minigames/SharedPostGameQuickDraw.h"
#include "postgame/minigames/SharedQuickDrawMovingTarget.h"
#include "shop/currencies/LocalCoinManager.h"
#include "tests/support/StagedGameTest.h"

using namespace engine;

namespace {

class QuickDrawTest : public StagedGameTest {
protected:
    void open(int targets) {
        perform("options --level 901 --player regular; play 0");
        calls = 0;
        panel = SharedPostGameQuickDraw::Make(targets, [this] { ++calls; });
        perform("until sharedQuickDrawMovingTarget");
        inFlight = Scene::all<SharedQuickDrawMovingTarget>();
    }
    // When that target has come so near to the sight.
    void fireAt(std::size_t target, float distance) {
        const Transform &place = inFlight.at(target)->object().transform();
        // A failed ASSERT leaves this helper alone, not the test: the shot is then not fired and
        // the test goes on to its own checks.
        ASSERT_TRUE(stage.driver().stepUntil([&] { return place.localPosition().x <= distance; }, 10));
        panel->tapFire();
    }
    void expectEnd(int prizes, int coins, int points) {
        // The extra 3 seconds leave time for a second callback, which would make calls 2.
        perform("gone sharedPostGameQuickDraw 15; wait 3");
        EXPECT_EQ(calls, 1);
        EXPECT_EQ(Game::Context<PowerupManager>()->quickDrawRewardCount(), prizes);
        EXPECT_EQ(Game::Context<LocalCoinManager>()->coinCount(), coins);
        EXPECT_EQ(Game::Context<ScoreManager>()->score(), points);
    }

    Ref<SharedPostGameQuickDraw> panel;
    std::vector<Ref<SharedQuickDrawMovingTarget>> inFlight;
    int calls = 0;
};

TEST_F(QuickDrawTest, MoreBullseyesThanPrizesWinThemAll) {
    open(5);
    // Five bullseyes at 1,000 points each give 5,000, but there are four prizes to win.
    perform("shoot 5");
    expectEnd(4, 20, 5000);
}

TEST_F(QuickDrawTest, HitsBesideTheMiddleAddUpAndATargetCountsOnce) {
    open(3);
    // At 200 the shot misses. At 45 it hits beside the middle, and the shot at 0 is worth nothing
    // because this target has already counted, so the points stay 0. The hit at 45 on the next
    // target completes one prize.
    fireAt(0, 200);
    fireAt(0, 45);
    fireAt(0, 0);
    fireAt(1, 45);
    expectEnd(1, 20, 0);
}

TEST_F(QuickDrawTest, APrizeThatShowsNothingHoldsNothingUp) {
    perform("options --level 901 --player regular --size 1280x720; play 0");
    // An empty payout leaves the prize without anything to show. It still counts as won and the
    // bullseye brings its 1,000 points, while the coins stay 0 and the panel must close.
    setCell("quick_draw_prizes", 1, "payout", "[]");
    SharedPostGameQuickDraw::Make(3, [this] { ++calls; });
    perform("shoot 1");
    expectEnd(1, 0, 1000);
}

TEST_F(QuickDrawTest, EndsWithoutAHitOrWithoutPrizes) {
    open(3);
    perform("tap buttonFire; hear Core/gun_shot_quick; look");
    expectEnd(0, 0, 0);

    for (const auto &prize : *TypeSelect::Select("quick_draw_prizes"))
        prize->setOverrides({{"active", 0}});
    // With each prize switched off there is no panel to return, yet the callback runs at once. It
    // is the second, after the one that expectEnd has counted.
    EXPECT_FALSE(SharedPostGameQuickDraw::Make(3, [this] { ++calls; }));
    EXPECT_EQ(calls, 2);
}

} // namespace
