/*
 * Tests the stampede that a long streak sets off, the fire mode card that stands in for it during
 * a tutorial, and the quick draw target. The first two play cards on a staged table until the
 * reward appears. The last builds the target itself and counts the callbacks of the popup and of
 * the loss.
 */
#include "contract/Currency.h"
#include "engine/object/Resources.h"
#include "engine/object/Scene.h"
#include "engine/object/Template.h"
#include "game/cards/DrawPile.h"
#include "game/scoring/StreakManager.h"
#include "game/stampede/ChickletQuickDrawTarget.h"
#include "game/stampede/SharedFireModeCard.h"
#include "game/stampede/SharedQuickDrawPopup.h"
#include "game/table/MoveHistory.h"
#include "game/table/PlayArea.h"
#include "tests/support/StagedGameTest.h"
#include "ui/canvas/CanvasManager.h"
#include "ui/sound/MusicPlayer.h"

using namespace engine;

namespace {

constexpr int oneRound = 901, longStreak = 918;

using StampedeTest = StagedGameTest;

TEST_F(StampedeTest, PausesTheTableUntilTheHerdIsThroughAndComesOnce) {
    deal(longStreak);
    tapRun(1, 25);
    perform("until sharedStampedeBegin; wait 4");
    EXPECT_TRUE(game()->playArea()->pausePlays());
    EXPECT_EQ(MusicPlayer::Singleton()->currentPlaylist(), Resources::load<MusicPlayListDefinition>("stampede"));
    perform("wait 2.4");
    EXPECT_FALSE(game()->playArea()->pausePlays());
    // The undo takes the streak from 25 to 24, and the two cards after it cross the threshold
    // again without calling the herd a second time.
    game()->moveHistory()->undoMove();
    perform("wait 1; play 2; wait 1");
    EXPECT_FALSE(Scene::find("sharedStampedeBegin"));
}

TEST_F(StampedeTest, DuringThePocketTutorialTheFireModeCardPaysInstead) {
    deal(oneRound);
    const int gems = held("currencies", "1");
    game()->setTutorialActive(true);
    perform("play 6; until sharedFireModeCard; wait 0.5; expect sharedFireModeCard 20");
    const auto card = Scene::find("sharedFireModeCard")->component<SharedFireModeCard>();
    card->tapCard();
    // The second tap must not pay again: there is one more gem at the end, not two.
    card->tapCard();
    perform("play all");
    EXPECT_TRUE(game()->won());
    EXPECT_FALSE(Game::Context<StreakManager>()->streakTwoReached());
    EXPECT_EQ(held("currencies", "1"), gems + 1);
}

TEST_F(StampedeTest, AQuickDrawLeavesItsIconInTheTargetFromWhichALossDropsIt) {
    deal(oneRound);
    const auto target =
        Template::load("chicklet/chickletQuickDrawTarget")->make()->component<ChickletQuickDrawTarget>();
    TransformExtensions::SetCanvasLayer(target->object(), CanvasManager::Layer::UI);
    int calls = 0;
    SharedQuickDrawPopup::Make(
        target->targetHolder(), "", 0.5f, [&] { ++calls; }, false);
    perform("wait 1; expect sharedQuickDrawPopup Quick draw!; gone sharedQuickDrawPopup 1");
    EXPECT_EQ(calls, 1);
    const Transform &icon = target->targetHolder()->child(0)->transform();
    // A copy, to be compared with the icon after it has moved.
    const glm::vec3 place = target->object().transform().worldPosition();
    EXPECT_EQ(icon.worldPosition(), place);

    target->animateLoss(0.3f, [&] { ++calls; });
    // 0.2 seconds are still within the 0.3 given to animateLoss, so the icon has not begun to
    // fall.
    perform("wait 0.2");
    EXPECT_EQ(icon.worldPosition(), place);
    EXPECT_EQ(icon.rect().size(), target->object().transform().rect().size());
    perform("wait 1.2");
    EXPECT_EQ(calls, 2);
    EXPECT_NEAR(icon.worldPosition().y, place.y - 500, 1);
}

} // namespace
