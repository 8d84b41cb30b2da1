/*
 * Opens the quick buy on a staged game and follows a purchase from the tap on an option to the
 * claimed goods, including the detour through buying money first when there is too little.
 */
#include "engine/object/Scene.h"
#include "shop/currencies/ModalQuickBuy.h"
#include "shop/items/Shelves.h"
#include "tests/support/StagedGameTest.h"

using namespace engine;

namespace {

class QuickBuyTest : public StagedGameTest {
protected:
    QuickBuyTest() { perform("options --template contexts/contextMain --player regular; wait 2"); }
};

TEST_F(QuickBuyTest, ShowsTheCategoryOfTheSettingsAndNoCurrencyForOtherGoods) {
    setSetting("quick_buy_coins_category", ShopCategory::PowerUps);
    ModalQuickBuy::Make(ShopCategory::Coins);
    perform("wait 1; expect chickletQuickBuyOption[1] 320");
    EXPECT_FALSE(stage.driver().shows("modalQuickBuy", "afford"));
    EXPECT_FALSE(stage.driver().shows("modalQuickBuy", "2,400"));
}

TEST_F(QuickBuyTest, AnOfferThatIsTooDearIsBoughtAfterTheMoneyForIt) {
    perform("own currencies 2 0");
    int closes = 0;
    ModalQuickBuy::Make(ShopCategory::PowerUps)->then(nobody, [&] { ++closes; });
    perform("tap chickletQuickBuyOption[1]/buy; wait 1; expect gist afford");
    perform("tap chickletQuickBuyOption[1]/buy; tap modalItemReceived/claim; wait 5");
    // The coins have been claimed and the pack paid for: 1000 came in and 320 went out. The pack
    // itself still waits to be claimed, and the callback comes after that, so closes is 0 here.
    EXPECT_EQ(held("currencies", "2"), 680);
    EXPECT_EQ(closes, 0);
    perform("tap modalItemReceived/claim; gone modalItemReceived");
    EXPECT_EQ(closes, 1);
}

TEST_F(QuickBuyTest, TakesNoSecondTapWhileAPurchaseIsUnderWay) {
    ModalQuickBuy::Make(ShopCategory::Gems);
    perform("wait 1; network late; tap chickletQuickBuyOption[1]/buy");
    // Neither the other option nor the close button may have an effect until the late answer is
    // there.
    perform("tap chickletQuickBuyOption[2]/buy; tap modalQuickBuy/close");
    perform("until modalItemReceived 20; network good");
    EXPECT_TRUE(Scene::first<ModalQuickBuy>());
    perform("tap modalItemReceived/claim; gone modalItemReceived");
    EXPECT_EQ(held("currencies", "1"), 170);
}

} // namespace
