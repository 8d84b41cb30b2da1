/*
 * Buys through the shop's tabs, lists and in-game offers on a staged game while the network or the
 * videos fail or come late, then compares two balances: held() is what the server has, shown()
 * what the counter displays. A test enters the game, opens a screen through ModalStack, drives it
 * with perform() and takes the goods with claim(). The steps of a perform() string run in order,
 * so a change of the network has to stand before the tap it is meant for.
 */
#include "contract/Currency.h"
#include "core/config/Config.h"
#include "engine/object/Scene.h"
#include "game/powerups/info/ModalPowerUpDetails.h"
#include "server/requests/ServerRequest.h"
#include "shop/cells/ChickletShopOffer.h"
#include "shop/items/Shelves.h"
#include "shop/sales/SalePackages.h"
#include "shop/screens/ModalShop.h"
#include "shop/screens/ModalShopTabbed.h"
#include "tests/support/StagedGameTest.h"
#include "ui/modals/ModalStack.h"

using namespace engine;

namespace {

class ShopCellsTest : public StagedGameTest {
protected:
    static constexpr const char *undos = "powerups/buy[5]"; // five for 75 coins

    // Clock and platform are set because the offers depend on them: videos come back after five
    // minutes and are gone on FacebookCanvas.
    void enter(const std::string &player = "regular") {
        perform("options --template contexts/contextMain --time 2027-03-01T12:00 --platform GooglePlay --player " +
                player + "; wait 4");
    }
    void openTab(int tab) {
        ModalStack::Show(ModalShopTabbed::Make(tab));
        perform("wait 1");
    }
    void openList(int category) {
        ModalStack::Show(ModalShop::Make(category));
        perform("wait 2");
    }
    // Returns once the window with the goods has gone, so that the next tap or check meets the
    // screen below it.
    void claim() { perform("until modalItemReceived 20; tap modalItemReceived/claim; gone modalItemReceived"); }
    bool shows(const std::string &path, const std::string &text) { return stage.driver().shows(path, text); }
};

TEST_F(ShopCellsTest, WhatCostsRealMoneyShowsWhatItsProductPays) {
    enter();
    for (const auto &item : TypeSelect::Select("shop_items")->where("pricing", "=", "IAP")) {
        SCOPED_TRACE(item->getString("name"));
        const auto product = Shelves::ProductOf(*item);
        ASSERT_TRUE(product);
        EXPECT_EQ(item->getInt("iap"), product->id());
        EXPECT_EQ(item->getString("payout"), product->getString("payout"));
    }
}

TEST_F(ShopCellsTest, ADoubleTapBuysOnceAndThePayoutComesAlsoAfterTheShopWasLeft) {
    enter();
    openTab(ModalShopTabbed::PowerUps);
    perform(std::string("network late; tap ") + undos);
    // The first tap goes through the driver and this one straight to the cell, so the cell itself
    // has to refuse it while the answer is late. The path counts from 1 and at() from 0: buy[5]
    // and at(4) are the same cell.
    Scene::find("powerups")->componentsBelow<ChickletShopOffer>().at(4)->tapBuy();
    perform("tap buttonBack; gone modalShopTabbed");
    claim();
    perform("wait 12");
    // One purchase of five for 75 coins: 2400 - 75 = 2325. Had the second tap counted too, 2250
    // would be shown.
    EXPECT_EQ(held("power_ups", "10"), 10);
    EXPECT_EQ(shown(2), 2325);
}

// Each case fails once and then succeeds at the same button, and the balance may move by gain just
// once: undos cost 75 coins, the gems add 50 and a watched video adds 75.
TEST_F(ShopCellsTest, AfterEveryFailureThePlayerIsToldAndCanBuyAgain) {
    struct Case {
        int tab;
        std::string button, trouble, told;
        int currency, gain;
    };
    const Case cases[] = {
        {ModalShopTabbed::PowerUps, undos, "network refusing", "Nothing was bought", 2, -75},
        {ModalShopTabbed::Gems, "gems/buy[1]", "network refusing", "Transaction failed", 1, 50},
        {ModalShopTabbed::Coins, "coins/buy[1]", "ads skipped", "to its end", 2, 75},
        {ModalShopTabbed::Coins, "coins/buy[1]", "ads failing", "no video", 2, 75},
        {ModalShopTabbed::Coins, "coins/buy[1]", "network refusing", "didn't count", 2, 75},
    };
    for (const Case &each : cases) {
        SCOPED_TRACE(each.button + ", " + each.trouble);
        enter();
        const int before = shown(each.currency);
        openTab(each.tab);
        perform(each.trouble + "; tap " + each.button + "; until modalMessage/okay; expect modalMessage " + each.told);
        EXPECT_FALSE(ServerRequest::ProcessResponsesPaused());
        // One line serves every case, so it restores both the network and the videos, whichever of
        // them had the trouble.
        perform("network good; ads watched; tap modalMessage/okay; wait 6; tap " + each.button);
        claim();
        EXPECT_EQ(held("currencies", std::to_string(each.currency)), before + each.gain);
        EXPECT_EQ(shown(each.currency), before + each.gain);
    }
}

// A video watched to its end is worth 75 coins even if the network is silent or late and the game
// is then killed; a skipped one is worth nothing.
TEST_F(ShopCellsTest, AVideoThatWasCountedPaysOnceAtTheNextStart) {
    for (const auto &[trouble, gain] : {std::pair{"network silent", 75}, {"network late", 75}, {"ads skipped", 0}}) {
        SCOPED_TRACE(trouble);
        enter();
        const int before = shown(Currency::Coins);
        openTab(ModalShopTabbed::Coins);
        perform(std::string(trouble) + "; tap coins/buy[1]; wait 7");
        // The second start shows that the payment isn't repeated: the balance stays at before + 75
        // and doesn't reach before + 150.
        for (int start = 0; start < 2; ++start) {
            perform("network good; restart killed; wait 4");
            EXPECT_EQ(held("currencies", "2"), before + gain);
            EXPECT_EQ(shown(Currency::Coins), before + gain);
        }
    }
}

TEST_F(ShopCellsTest, VideosAreOfferedOnlyWhileThereIsOne) {
    const auto videos = [] {
        return std::ranges::count_if(Scene::find("modalShop")->componentsBelow<ChickletShopOffer>(),
                                     [](const auto &cell) { return cell->inWords() == "StateAdView"; });
    };
    enter();
    openList(ShopCategory::Coins);
    EXPECT_EQ(videos(), 2);
    perform("tap modalShop/StateAdView");
    claim();
    EXPECT_EQ(videos(), 0) << "the other shelf's offer goes too";
    perform("tap buttonBack; skip 5m; wait 1");
    openList(ShopCategory::None);
    EXPECT_EQ(videos(), 2);

    // The old list has to be gone first, or videos() could find it instead of the one opened under
    // the new platform.
    perform("tap buttonBack; gone modalShop");
    Config::setDistributionPlatform(DistributionPlatform::FacebookCanvas);
    openList(ShopCategory::None);
    EXPECT_EQ(videos(), 0);
}

TEST_F(ShopCellsTest, ALargeCategorySellsItsFirstItem) {
    enter();
    openList(10);
    EXPECT_TRUE(shows("modalShop", "Trail Kit"));
    perform("tap card/buy");
    claim();
    EXPECT_EQ(held("currencies", "1"), 30);
}

TEST_F(ShopCellsTest, PacksCanBeBoughtInTheMiddleOfAGame) {
    perform("options --level 901 --player regular; play 0");
    ModalStack::Show(ModalPowerUpDetails::Make());
    // The refused tap costs nothing and the second one buys, which leaves 2400 - 320 = 2080.
    perform("network refusing; tap offers/buy[2]; tap modalMessage/okay; network good; tap offers/buy[2]");
    claim();
    perform("wait 2");
    EXPECT_EQ(held("currencies", "2"), 2080);
    EXPECT_EQ(shown(Currency::CoinsFound), 2080);
    EXPECT_EQ(held("currencies", std::to_string(Currency::Packs)), 0) << "they help in that game only once opened";

    // The game has spent so much that the counter would fall below 0, though the server has the coins until its end.
    (*Game::Me())["currencies"]->get({Currency::CoinsFound})->set("amount", 319);
    // 319 is one short of the price of 320, so the tap leads to the quick buy. Closing that must
    // leave the offer ready for another tap, hence the second round.
    perform("tap offers/buy[2]; tap modalQuickBuy/close; wait 1; tap offers/buy[2]; tap modalQuickBuy/close");
    EXPECT_EQ(held("currencies", "2"), 2080);
    // And what it has found can't be spent here yet.
    perform("own currencies 2 310");
    (*Game::Me())["currencies"]->get({Currency::CoinsFound})->set("amount", 340);
    // The counter's 340 would cover the 320 but the server's 310 doesn't, so a message comes
    // instead of a purchase.
    perform("tap offers/buy[2]; until modalMessage; expect modalMessage when it's over");
}

TEST_F(ShopCellsTest, FaultyRowsLeaveNoDeadOffers) {
    enter();
    perform("allow nothing fills the key price");
    // The two rows end differently: an inactive item gets no cell at all, while the one with the
    // cost 999 keeps its cell with the button disabled.
    setCell("shop_items", 1001, "active", 0);
    setCell("shop_items", 401, "cost", 999);
    openList(10);
    EXPECT_EQ(stage.driver().tree("modalShop").find("Trail Kit"), std::string::npos);
    openTab(ModalShopTabbed::Gems);
    perform("expect gems/buy[1] disabled");

    enter("shopper");
    perform(R"(tap modalSaleMainQueue/close; setting powerup_offers {"_sale_ids":[1,2,3,4],"_shop_items":[601]})");
    ModalStack::Show(ModalPowerUpDetails::Make());
    EXPECT_EQ(Scene::find("offers")->childCount(), 1u) << "a tile can't sell a sale";
}

TEST_F(ShopCellsTest, SettingsAddTheDotsAndTheOfferForFriends) {
    enter("shopper");
    perform("allow nothing fills the key"); // that offer has only its reward
    perform("tap modalSaleMainQueue/close; setting navigation_dots 1; setting shop_referral_chicklet 1");
    openTab(ModalShopTabbed::Sales);
    EXPECT_EQ(Scene::find("dots")->childCount(), Game::Context<SalePackages>()->activeSalePackages().size());
    const auto shop = Scene::first<ModalShopTabbed>();
    // Leaves the tab and returns without a wait in between, so that the count below would also
    // catch cells built twice.
    for (const int tab : {ModalShopTabbed::PowerUps, ModalShopTabbed::Gems, ModalShopTabbed::PowerUps})
        shop->changeStorePage(tab);
    perform("wait 0.1");
    const auto cells = Scene::find("powerups")->componentsBelow<ChickletShopOffer>();
    // The one more is the offer for friends. It stands last, so cells.back() is the one tapped,
    // and it opens another screen.
    EXPECT_EQ(cells.size(), Shelves::ItemsOf(ShopCategory::PowerUps).size() + 1);
    const int screens = ModalStack::Current()->stackSize();
    cells.back()->tapBuy();
    EXPECT_EQ(ModalStack::Current()->stackSize(), screens + 1);
}

} // namespace
