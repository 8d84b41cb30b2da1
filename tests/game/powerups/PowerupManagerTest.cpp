/*
 * Tests what the power-up manager charges for wild cards, undos, extra cards and pocket cards, and
 * when it refuses them. The tests set prices and stock, then act by taps or by calling the manager
 * directly. They compare the counters of manager and game with the amounts shown and those on the
 * server. The two can differ: coins spent in a running game are missing from `CoinsFound` while
 * the server still has them.
 */
#include "contract/Currency.h"
#include "data/markup/MarrowenML.h"
#include "engine/object/Scene.h"
#include "game/cards/DrawPile.h"
#include "game/pocket/ModalFillPocket.h"
#include "game/table/PlayArea.h"
#include "game/views/SharedCard.h"
#include "tests/game/powerups/PowerupsTest.h"

using namespace engine;
using PowerupCatalogue::owned;

namespace {

class PowerupManagerTest : public PowerupsTest {
protected:
    // Writes one token that asks for at least `target` of a currency; `amount(1, 30)` has the row
    // key "1" and the target "30".
    static std::string amount(int currency, int target) {
        return R"({"type":"cell","rowSet":"currencies","column":"amount","operator":">=","rowKey":")" +
               std::to_string(currency) + R"(","target":)" + std::to_string(target) + "}";
    }
    // The brackets are added here, so a caller joins several tokens with commas, and an empty
    // string makes a price without any token.
    static void setPrice(int powerup, const std::string &tokens) {
        setCell("power_ups", powerup, "in_game_cost", "[" + tokens + "]");
    }
};

TEST_F(PowerupManagerTest, ChargesWhatTheServerChargesAndNothingForARefusedCard) {
    begin(fullBar);
    // Between the first wild card and `run1` three taps are refused: a second wild card, pocket
    // card 5 and an undo. The wild card after `run1` is the second one and costs 45 instead of 30,
    // so 100 gems become 25.
    perform("own currencies 1 100; tap buttonWild; tap buttonWild; tap pocket5; tap buttonUndo; tap run1; wait 0.5; "
            "tap buttonWild; wait 1");
    EXPECT_EQ(manager()->wildsUsedThisLevel(), 2);
    EXPECT_EQ(game()->gemsSpentThisGame(), 30 + 45);
    EXPECT_EQ(shown(Currency::Gems), 25);
    EXPECT_EQ(held("currencies", "1"), 25);
    EXPECT_EQ(onServer(5), 1);
    EXPECT_EQ(manager()->undoThisLevel(), 0);
}

TEST_F(PowerupManagerTest, BooksCoinsOnlyForAnUndoThatIsChargedUnconverted) {
    begin(fullBar);
    setPrice(PowerupId::ExtraCards, amount(Currency::Coins, 50));
    const int coins = shown(Currency::CoinsFound);
    // Extra cards take their 50 coins from `CoinsFound` only; neither `Coins` nor the count of
    // coins spent moves.
    manager()->useExtraCard();
    EXPECT_EQ(shown(Currency::CoinsFound), coins - 50);
    EXPECT_EQ(shown(Currency::Coins), 200);
    EXPECT_EQ(game()->coinsSpentThisGame(), 0);

    // Of the two tokens only the first is charged: 30 coins go, which takes `Coins` from 200 to
    // 170, and no gems.
    setPrice(PowerupId::Undo, amount(Currency::Coins, 30) + "," + amount(Currency::Gems, 1));
    perform("wait 2; tap run1; wait 1");
    manager()->useUndo();
    EXPECT_EQ(shown(Currency::Coins), 170);
    EXPECT_EQ(game()->coinsSpentThisGame(), 30);
    EXPECT_EQ(game()->gemsSpentThisGame(), 0);
}

// The 200 coins on the server still cover the price; those of this game don't.
TEST_F(PowerupManagerTest, GivesUpAPurchaseThatOnlyCoinsAlreadySpentWouldPay) {
    begin(deadEnd);
    setPrice(PowerupId::ExtraCards, amount(Currency::Coins, 150));
    setPrice(PowerupId::Undo, amount(Currency::Coins, 150));
    // Takes 150 of the 200 coins. The 50 that are left pay neither the undo nor more cards, so
    // both later attempts end in the dialog for a quick purchase.
    manager()->useExtraCard();
    perform("wait 2; tap buttonDraw; wait 1; tap buttonUndo; tap modalQuickBuy/close; gone modalQuickBuy");
    EXPECT_EQ(manager()->undoThisLevel(), 0);
    manager()->useExtraCard();
    // Closing the dialog gives up the cards, and as the table is a dead end, the game goes on to
    // its ending. Only the first purchase is counted.
    perform("wait 0.3; tap modalQuickBuy/close; until modalWinStreakEnding");
    EXPECT_EQ(manager()->extraCardsPurchasedThisLevel(), 1);
    EXPECT_EQ(shown(Currency::CoinsFound), 50);
}

TEST_F(PowerupManagerTest, APriceWithoutATokenIsFree) {
    prepare(fullBar);
    setPrice(PowerupId::WildCard, "");
    begin();
    // `until` gives up after 0.1 seconds and returns false, which here means that the badge shows
    // no price.
    EXPECT_FALSE(stage.driver().until("wildBadge/price", 0.1));
    manager()->useWild();
    EXPECT_EQ(top(), Rank::Wild);
    EXPECT_EQ(shown(Currency::Gems), 20);
}

TEST_F(PowerupManagerTest, ALateAnswerGivesNothingBack) {
    begin(fullBar);
    own(PowerupId::WildCard, 2);
    // Both wild cards are used while answers are still under way. The answer to the first may
    // still speak of one in stock, which must not bring it back.
    perform("network late; tap buttonWild; wait 1; tap run1; wait 1; tap buttonWild");
    // False is the good result: in 20 seconds the stock never rose above 0.
    EXPECT_FALSE(stage.driver().stepUntil([] { return owned(PowerupId::WildCard) != 0; }, 20));
    EXPECT_EQ(onServer(PowerupId::WildCard), 0);
    EXPECT_EQ(held("currencies", "1"), 20);
}

TEST_F(PowerupManagerTest, SpendsNoUndoWhileAKeyFliesOrNothingIsToUndo) {
    begin(keyAndLock);
    own(PowerupId::Undo, 3);
    // Nothing has been played yet, so there is no move to take back and no undo may be spent.
    manager()->useUndo();
    perform("tap card2; wait 0.1");
    // Makes sure that the next call really meets a key in flight.
    ASSERT_TRUE(game()->playArea()->isKeyInFlight());
    manager()->useUndo();
    EXPECT_EQ(owned(PowerupId::Undo), 3);
    // With the key at rest the same undo works: one of three is spent and the pile shows its ace
    // again.
    perform("wait 4; tap buttonUndo; wait 1");
    EXPECT_EQ(onServer(PowerupId::Undo), 2);
    EXPECT_EQ(top(), Rank::Ace);
}

TEST_F(PowerupManagerTest, KeepsItsCardsWhileTheRuleWantsATableCard) {
    begin(forcePlay);
    // A card of the table is still to be played, so both taps are refused and the ace stays on
    // top.
    perform("tap buttonWild; tap pocket6");
    EXPECT_EQ(top(), Rank::Ace);
    // After cards 2 and 3 the rule is met and pocket card 7 is taken; card 6, refused before, is
    // still in stock.
    perform("tap card2; tap card3; wait 0.5; tap pocket7; wait 1");
    EXPECT_EQ(top(), 7);
    EXPECT_EQ(onServer(6), 1);
    EXPECT_EQ(onServer(7), 0);
}

TEST_F(PowerupManagerTest, TheRuleWantsPocketAndWildCardsPlayedBeforeADraw) {
    begin(forcePlay);
    perform("tap card2; tap card3; wait 0.5");
    // `before` is read once, when the lambda is made, so each call returns all cards drawn since
    // then, not only its own.
    const auto drawn = [this, before = game()->drawPile()->pileSize()] {
        perform("tap buttonDraw; wait 1");
        return before - game()->drawPile()->pileSize();
    };
    EXPECT_EQ(drawn(), 0);
    // The draw is held back first by the pocket cards, then by the wild card alone, and is allowed
    // once neither is owned.
    for (int rank = PowerupId::FirstPocketCard; rank <= PowerupId::LastPocketCard; ++rank)
        own(rank, 0);
    own(PowerupId::WildCard, 1);
    EXPECT_EQ(drawn(), 0);
    own(PowerupId::WildCard, 0);
    EXPECT_EQ(drawn(), 1);
}

TEST_F(PowerupManagerTest, OffersOnlyBridgingPocketCardsWhenTheSettingSaysSo) {
    prepare(fullBar);
    TypeSelect::append("settings",
                       {{"9999", ValueMap{{"id", 9999}, {"name", "pocket_cards_bridge_only"}, {"value", "1"}}}});
    begin();
    // The 2 fits the ace on the pile and leads on to the table, so it is offered; the 5 does
    // neither, so its tap is refused and it stays in stock.
    EXPECT_EQ(manager()->checkPlayablePocket(), 2);
    perform("tap pocket5; wait 3");
    EXPECT_EQ(top(), Rank::Ace);
    EXPECT_EQ(owned(5), 1);
    own(2, 0);
    EXPECT_EQ(manager()->checkPlayablePocket(), -1) << "a table card fits on the 3, but the pile wouldn't take it";

    perform("tap run1; wait 1.5");
    std::string fullSize;
    // The panel shows the cards it offers at full size and the others at another scale, so this
    // gathers the ranks on offer: only the 3.
    for (const auto &slot : panel()->pocketCards())
        if (slot->child(0)->transform().localScale().x == 1)
            fullSize += std::to_string(slot->child(0)->component<SharedCard>()->num());
    EXPECT_EQ(fullSize, "3");
}

TEST_F(PowerupManagerTest, UnlimitedPowerupsAreForStaffAndCostNothing) {
    begin(fullBar);
    perform("own currencies 1 40");
    // Without the `dev` mark the call changes nothing, and the wild card costs 30 of the 40 gems.
    manager()->setUnlimitedPowerups();
    manager()->useWild();
    EXPECT_EQ(shown(Currency::Gems), 10);

    Game::Me()->defaultRow()->set("dev", 1);
    manager()->setUnlimitedPowerups();
    // With the mark even an empty pocket gives its card: the counters go on rising while stock and
    // gems stay as they are.
    own(6, 0);
    perform("tap run1; wait 0.5; tap buttonUndo; wait 1; tap run1; tap pocket6; tap buttonWild; wait 1");
    EXPECT_EQ(manager()->wildsUsedThisLevel(), 2);
    EXPECT_EQ(manager()->pocketThisLevel(), 1);
    EXPECT_EQ(owned(6), 0);
    EXPECT_EQ(held("currencies", "1"), 10);
    EXPECT_EQ(shown(Currency::Gems), 10);
}

TEST_F(PowerupManagerTest, SpendsNothingOnTheEmptyTableBeforeTheFireModeCard) {
    constexpr int oneRound = 901;
    begin(oneRound);
    game()->startStreakMode();
    perform("play 5; wait 1; tap card7");
    // The table is empty, but the round goes on until the card of the fire mode comes. In this gap
    // all three calls must be refused.
    ASSERT_TRUE(game()->isRoundActive());
    const int pocketCards = owned(5);
    manager()->useWild();
    manager()->usePocket(5);
    manager()->useExtraCard();
    EXPECT_EQ(owned(5), pocketCards);
    EXPECT_EQ(shown(Currency::Gems), 20);
}

TEST_F(PowerupManagerTest, SumsThePricesOfEmptyPocketsAndLimitsExtraCards) {
    begin(deadEnd);
    own(3, 0);
    own(9, 0);
    // The prices of both empty pockets are added up into one token.
    EXPECT_EQ(manager()->getTotalPocketCost()->tokens().at(0)->target(), 16);

    perform("own currencies 1 300");
    // Ends after three purchases of five cards each. Their prices rise from 50 to 75 and 100, so
    // 300 gems become 75.
    while (manager()->canPurchaseExtraCards())
        manager()->useExtraCard();
    perform("wait 2");
    EXPECT_EQ(game()->drawPile()->pileSize(), 2 + 3 * 5);
    EXPECT_EQ(held("currencies", "1"), 300 - 50 - 75 - 100);
    EXPECT_EQ(shown(Currency::Gems), 75);
}

TEST_F(PowerupManagerTest, ThePanelOffersARefillOnlyWherePocketCardsCanBeBought) {
    // Starts from the lobby each time with pocket 5 empty and applies the change before the tap on
    // play. Then it waits for the dialog or for a running round, whichever comes first, so a
    // missing offer doesn't cost the full 30 seconds.
    const auto offersRefill = [this](const std::function<void()> &change) {
        prepare(fullBar);
        own(5, 0);
        change();
        perform("tap buttonPlay");
        stage.driver().stepUntil([] { return Scene::first<ModalFillPocket>() || (game() && game()->isRoundActive()); },
                                 30);
        return Scene::first<ModalFillPocket>().exists();
    };
    // The player has 20 gems, so a feature that asks for 1000 stays locked.
    const std::string never = "[" + amount(Currency::Gems, 1000) + "]";
    EXPECT_TRUE(offersRefill([] {}));
    for (const int feature : {14, 15})
        EXPECT_FALSE(offersRefill([&] { setCell("feature_unlocks", feature, "req_ml", never); }));
    EXPECT_FALSE(offersRefill([] { setSetting("no_pocket_cards", "1"); }));
    EXPECT_TRUE(game()->isRoundActive());
    // With pocket cards switched off the panel has no pockets at all, and so none to suggest.
    EXPECT_FALSE(stage.driver().until("pocket2", 0.1));
    EXPECT_EQ(manager()->checkPlayablePocket(), -1);
}

} // namespace
