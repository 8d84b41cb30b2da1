/*
 * Checks on the staged screen how a refused pocket card is explained and that coins in flight
 * survive an undo of their card.
 */
#include "engine/object/Scene.h"
#include "game/cards/PlayCard.h"
#include "game/cards/PlayPile.h"
#include "game/table/PlayArea.h"
#include "shop/currencies/LocalCoinManager.h"
#include "tests/support/StagedGameTest.h"

namespace {

using TableOnScreenTest = StagedGameTest;
constexpr int oneRound = 901;

TEST_F(TableOnScreenTest, ARefusedPocketCardIsMarkedAndThenExplained) {
    enterLobby(oneRound);
    // The rule is switched on before the level starts; from then on a pocket 7 that bridges no gap
    // is refused.
    TypeSelect::append("settings", {{"9999", engine::ValueMap{{"name", "pocket_cards_bridge_only"}, {"value", "1"}}}});
    perform("tap buttonPlay; play 0");
    const auto offer = [] { return game()->playPile()->checkCard(std::make_shared<NumSuit>(7, Suit::Pocket), true); };

    EXPECT_FALSE(offer());
    perform("until sharedNotAllowedPopup 1; gone sharedNotAllowedPopup 3; wait 0.5");
    // The first two refusals just show the small popup, and the third opens the message that
    // explains the rule.
    offer();
    perform("until sharedNotAllowedPopup 1");
    EXPECT_FALSE(engine::Scene::find("modalMessage"));
    offer();
    perform("until modalMessage; wait 1; expect modalMessage bridge a gap; look");
}

TEST_F(TableOnScreenTest, CoinsArriveAlsoWhenTheirCardTurnsBackInFlight) {
    deal(oneRound);
    game()->playPile()->checkPlayable()->addCoin(3);
    perform("tap card2; wait 0.1; tap buttonUndo; wait 0.1; tap card2; wait 3; expect sharedPlayPile 2");
    // The card is played twice and pays 3 coins each time. The undo does not call back those
    // already flying, so 3 + 3 = 6 arrive.
    EXPECT_EQ(Game::Context<LocalCoinManager>()->coinCount(), 6);
    EXPECT_TRUE(Game::Context<LocalCoinManager>()->allLanded());
}

} // namespace
