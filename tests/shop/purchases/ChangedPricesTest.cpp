/*
 * Gives the game an outdated price, payout or sale, taps the buy button, and checks that the
 * server's refusal costs nothing and brings the current terms, so that a second tap can go
 * through. The outdated value goes into the game's own tables, settings or sale definitions, while
 * the server keeps its values. It has to be written before the widget that shows it is built or
 * redrawn, or the old price never appears. A watched video differs: it is paid at the first try,
 * with the server's payout. One test buys nothing and compares how both sides put a payout into
 * words.
 */
#include "data/markup/MarrowenMLNode.h"
#include "gameserver/rules/Amount.h"
#include "server/commands/PriceCheck.h"
#include "shop/sales/SalePackages.h"
#include "shop/screens/ModalShop.h"
#include "tests/support/StagedGameTest.h"
#include "ui/modals/ModalStack.h"

using namespace engine;

namespace {

// The game still knows the prices from before its server's restart.
class ChangedPricesTest : public StagedGameTest {
protected:
    void start(const std::string &options) { perform("options " + options + "; wait 2"); }
    // Serves as a cost and as a payout alike, since both are lists of such cells. amount(2, 50)
    // gives one cell: rowSet currencies, rowKey 2, column amount, operator >=, target 50.
    static std::string amount(int currency, int count) {
        return R"([{"type":"cell","rowSet":"currencies","rowKey":)" + std::to_string(currency) +
               R"(,"column":"amount","operator":">=","target":)" + std::to_string(count) + "}]";
    }
    // Writes through a temporary map into the definition that the const sale holds. A pop-up that
    // is already open has to be turned to another sale and back before it shows the new value.
    static void change(const SalePackages::Sale &sale, std::string_view key, const Value &value) {
        ValueMap(sale.definition()).set(key, value); // copies share one map
    }
    // Taps a button on which the old price stands. Nothing is charged, and then the new one stands there.
    void buyInVain(const std::string &button, const std::string &oldPrice, const std::string &newPrice) {
        // The first expect proves that the outdated price is on screen; without it a refreshed
        // button would let the test pass for nothing. Balances are not looked at here, so callers
        // compare them with held.
        perform("expect " + button + " " + oldPrice + "; tap " + button + "; until modalMessage/okay");
        perform("expect modalMessage price has just changed; tap modalMessage/okay; gone modalMessage; wait 0.5");
        perform("expect " + button + " " + newPrice);
    }
};

TEST_F(ChangedPricesTest, TheStoreTakesNoOtherPriceThanItShows) {
    start("--template contexts/contextMain --player regular --time 2027-03-01T12:00");
    setCell("shop_items", 605, "cost", amount(2, 50));
    // Item 601 is never tapped. It is outdated as well so that the refusal of 605 can be seen to
    // refresh more than the item it was about.
    setCell("shop_items", 601, "cost", amount(2, 100));
    perform("tap buttonShop; wait 1.5");
    buyInVain("tiles/buy[6]", "50", "75");
    perform("expect tiles 320"); // the others are told, too
    EXPECT_EQ(held("currencies", "2"), 2400);
    perform("tap tiles/buy[6]; tap claim; gone modalItemReceived");
    // 2400 less the new price of 75. The outdated 50 would have left 2350.
    EXPECT_EQ(held("currencies", "2"), 2325);
}

TEST_F(ChangedPricesTest, NobodyGetsAnythingElseThanWasShown) {
    start("--template contexts/contextMain --player regular --platform GooglePlay --time 2027-03-01T12:00");
    // Makes the game expect 999 of currency 1 from an item, whatever it really pays out. A refusal
    // also refreshes other items, as the test above shows, so an item is aged just before its own
    // purchase; ageing them all at the start would be undone by the first refusal.
    const auto ageItem = [](int item) { setCell("shop_items", item, "payout", amount(1, 999)); };
    const auto buyAtSecondTap = [&](const std::string &button) {
        perform("tap " + button + "; until modalMessage/okay; expect modalMessage offer or its price has just changed");
        perform("tap modalMessage/okay; gone modalMessage; tap " + button + "; tap claim; gone modalItemReceived");
    };
    perform("setting new_shop 1");
    ageItem(401);
    perform("tap buttonShop; tap chickletShopTab[3]; wait 1");
    buyAtSecondTap("gems/buy[1]");
    EXPECT_EQ(held("currencies", "1"), 170);

    ageItem(605);
    // The price is still the right one, 75. Only the payout is outdated, and that alone has to be
    // enough for a refusal.
    perform("tap chickletShopTab[2]; wait 1; expect powerups/buy[5] 75");
    buyAtSecondTap("powerups/buy[5]");
    EXPECT_EQ(held("currencies", "2"), 2325);
    EXPECT_EQ(held("power_ups", "10"), 10);

    ageItem(301);
    // 10 is less than the 75 asked, so the tap leads to the quick buy instead of a purchase.
    perform("own currencies 2 10; tap powerups/buy[5]; until modalQuickBuy/buy; wait 0.5");
    buyAtSecondTap("modalQuickBuy/buy[1]");
    // A second claim, because the power-up that was wanted follows the quick buy without another
    // tap on its button. The balance shows both: 10 + 1000 - 75 = 935.
    perform("tap claim; gone modalItemReceived");
    EXPECT_EQ(held("currencies", "2"), 935);

    ageItem(1001);
    ModalStack::Show(ModalShop::Make(10));
    perform("wait 2");
    buyAtSecondTap("card/buy");
    EXPECT_EQ(held("currencies", "1"), 80);
}

TEST_F(ChangedPricesTest, AWatchedVideoIsPaidAndThePlayerSeesWithWhat) {
    start("--template contexts/contextMain --player regular --platform GooglePlay --time 2027-03-01T12:00");
    perform("setting new_shop 1");
    setCell("shop_items", 7, "payout", amount(2, 999));
    perform("tap buttonShop; tap chickletShopTab[4]; wait 1; expect coins x999; tap coins/buy[1]");
    // The tile promised 999, yet the video has been watched by now and can't be taken back. So
    // there is no refusal: the pop-up names the server's 75, and 2400 becomes 2475.
    perform("until modalItemReceived/claim; wait 1; expect modalItemReceived 75; tap claim");
    EXPECT_EQ(held("currencies", "2"), 2475);
}

// The first costs $1.99, and the last 150 gems.
TEST_F(ChangedPricesTest, NeitherDoesWhoBuysASale) {
    for (const auto &[way, gems] : {std::pair{"next; tap modalSaleMainQueue/previous", 700}, {"previous", 350}}) {
        start("--template contexts/contextMain --player shopper --platform GooglePlay --time 2027-03-09T10:00");
        perform("own currencies 1 500; until modalSaleMainQueue/buy");
        for (const auto &sale : Game::Context<SalePackages>()->activeSalePackages())
            change(*sale, "payout", amount(1, 999));
        // The pop-up was open before the payouts changed, so it has to turn to show 999. "next"
        // and "previous" lead back to the first sale, while a single "previous" wraps round to the
        // last.
        perform(std::string("tap modalSaleMainQueue/") + way + "; expect modalSaleMainQueue 999");
        perform("tap modalSaleMainQueue/buy; until modalMessage/okay; expect modalMessage has just changed");
        perform("tap modalMessage/okay; gone modalMessage; tap modalSaleMainQueue/buy; tap claim");
        perform("gone modalSaleMainQueue");
        // From 500 gems, the first sale is paid in money and adds 200, which makes 700. The last
        // takes 150 and leaves 350.
        EXPECT_EQ(held("currencies", "1"), gems);
    }
}

// Who only writes it down in another way mustn't lose an honest purchase.
TEST_F(ChangedPricesTest, TheGameAndItsServerHaveTheSameWordsForAPayout) {
    start("--template contexts/contextMain --player regular");
    // One payout written in as many ways as possible: numbers as text, as a fraction and as a
    // function, a nested list, keys in another order, both operators and a target of zero. In
    // words the two power-up cells add up to 5 + 7 = 12, linear/3/2 comes out as 5, the zero
    // disappears, and currencies stand before power_ups although they were written after them.
    std::vector<Value> payouts{
        R"([{"type":"cell","rowSet":"power_ups","rowKey":10,"column":"amount","operator":"+=","target":"5"},
            [{"target":{"type":"func","func":"linear/3/2"},"operator":">=","column":"amount","rowKey":"2",
              "rowSet":"currencies","type":"cell"}],
            {"type":"cell","rowSet":"power_ups","rowKey":"10","column":"amount","operator":"+=","target":7.0},
            {"type":"cell","rowSet":"currencies","rowKey":"1","column":"amount","operator":"+=","target":0}])"};
    // The real tables follow the made-up payout, so a new row written in an unforeseen way fails
    // here before it costs a player a purchase.
    for (const char *table : {"iaps", "shop_items"})
        for (const auto &row : TypeSelect::Select(table)->rows())
            payouts.push_back((*row)["payout"]);
    for (const Value &payout : payouts)
        EXPECT_EQ(PriceCheck::inWords(*MarrowenML::Make(payout)), gameserver::inWords(gameserver::readAmounts(payout)));
    EXPECT_EQ(PriceCheck::inWords(*MarrowenML::Make(payouts[0])), "currencies/2/amount=5 power_ups/10/amount=12");
}

TEST_F(ChangedPricesTest, NeitherDoWhoSellsCardBacksAndClubs) {
    start("--template contexts/contextMain --player regular");
    setCell("card_backs", 3, "cost", amount(2, 250));
    perform("tap placeMe/cardBack; wait 1");
    buyInVain("chickletCardBacks[2]/buy", "250", "300");
    perform("tap buttonBack; gone modalCardBacks");

    setSetting("alliance_create_cost_ml", amount(2, 200));
    perform("tap sharedLobbyClub; until chickletAllianceSearch; wait 1; tap create; gone modalAllianceSearch");
    perform("wait 1; expect price 200; tap clubName; type Dusty Moles; tap modalAllianceCreate/create");
    // The refusal must leave the form open with the typed name in it, and only the price may
    // change, from 200 to 500.
    perform("until modalMessage/okay; expect modalMessage price has just changed; tap modalMessage/okay; wait 0.5");
    perform("expect price 500; expect clubName Dusty Moles");
    EXPECT_EQ(held("currencies", "2"), 2400);
}

TEST_F(ChangedPricesTest, ATopUpIsAskedForAnew) {
    start("--template contexts/contextMain --player regular --platform GooglePlay --time 2027-03-01T12:00");
    perform("setting new_shop 1; own currencies 8 0");
    setCell("currencies", 8, "top_up_cost", amount(1, 2));
    perform("tap buttonShop; tap chickletShopTab[5]; wait 1; tap club/buy[2]; expect modalConfirm 2");
    // The player has agreed to 2 and not to 24, so the refusal must not lead straight to a
    // purchase at the new price. The next tap opens the confirmation again, and only then do 120
    // gems become 96.
    perform("tap modalConfirm/callbackOkay; until modalMessage/okay; expect modalMessage price has just changed");
    EXPECT_EQ(held("currencies", "1"), 120);
    perform("tap modalMessage/okay; tap club/buy[2]; expect modalConfirm 24; tap modalConfirm/callbackOkay; tap claim");
    EXPECT_EQ(held("currencies", "1"), 96);
}

TEST_F(ChangedPricesTest, PocketCardsShowTheirNewPrice) {
    start("--template dev/pocket --player broke");
    perform("own currencies 1 100");
    setCell("power_ups", 5, "in_game_cost", amount(1, 3));
    perform("tap refill; wait 2");
    const std::string pocket = "slots/chickletPocketCardSlot[4]/buy";
    // Here the refusal is shown by the widget "refusal" and not by a modalMessage, which is why
    // buyInVain can't be used.
    perform("expect " + pocket + " 3; tap " + pocket + "; wait 1; expect refusal price has just changed");
    perform("expect " + pocket + " 8");
    EXPECT_EQ(held("currencies", "1"), 100);
    perform("tap " + pocket + "; wait 2");
    EXPECT_EQ(held("currencies", "1"), 92);
}

TEST_F(ChangedPricesTest, ASaleTakesItsNewTerms) {
    // Sales paid in money are left out, since their price isn't a cost in gems.
    const auto changeSales = [](std::string_view key, const Value &value) {
        for (const auto &sale : Game::Context<SalePackages>()->activeSalePackagesSorted())
            if (!sale->isIAP())
                change(*sale, key, value);
    };
    start("--template contexts/contextMain --player shopper --platform GooglePlay --time 2027-03-09T10:00");
    changeSales("cost", amount(1, 100));
    // One step forward and two back end on the last sale, drawn anew with the outdated cost of
    // 100.
    perform("tap modalSaleMainQueue/next; tap modalSaleMainQueue/previous; tap modalSaleMainQueue/previous; wait 0.5");
    buyInVain("modalSaleMainQueue/buy", "100", "150");
    EXPECT_EQ(held("currencies", "1"), 120);

    perform("tap modalSaleMainQueue/close; setting new_shop 1");
    // The refusal has brought the cost back to 150, so it has to be made outdated again for the
    // shop's cell. 100 and 110 are both within the 120 gems held.
    changeSales("cost", amount(1, 110));
    perform("tap buttonShop; wait 1");
    buyInVain("chickletShopSale[3]/buy", "110", "150");

    // One that the server doesn't know any more.
    changeSales("id", 999);
    changeSales("cost", amount(1, 100));
    // With an id that the server can't find there are no new terms to show, so the cell goes away
    // instead of changing its price.
    perform("tap chickletShopSale[3]/buy; tap modalMessage/okay; gone chickletShopSale[3]");
    EXPECT_EQ(held("currencies", "1"), 120);
}

} // namespace
