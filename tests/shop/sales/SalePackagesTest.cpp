/*
 * Checks which sales are on offer at a given time, how the pop-up turns through them, and how they
 * are bought there or from a shop cell. The tests set the clock with --time and move it with
 * "skip", then read the sorted list of active sales or look at the screen. Sales come, end and
 * cool down while a pop-up is open or a payment is running, so the order of skips and taps is what
 * is being tested.
 */
#include "engine/object/Template.h"
#include "shop/sales/ChickletShopSale.h"
#include "shop/sales/ModalSaleMainQueue.h"
#include "tests/support/StagedGameTest.h"
#include "ui/binding/TieInDispatcher.h"

using namespace engine;

namespace {

class SalePackagesTest : public StagedGameTest {
protected:
    // The wait comes after everything in options, so a caller may append steps such as "; own
    // currencies 1 500".
    void start(const std::string &options) {
        perform("options --template contexts/contextMain " + options + "; wait 2");
    }
    // Asks for the active sales anew at each call, so a change of clock or statistics shows at
    // once. The order is the one in which the pop-up goes through them.
    static std::vector<int> products() {
        std::vector<int> ids;
        for (const auto &sale : Game::Context<SalePackages>()->activeSalePackagesSorted())
            ids.push_back(sale->costId());
        return ids;
    }
};

TEST_F(SalePackagesTest, FollowsTheCalendarAndThePlayersPurchases) {
    start("--player shopper --time 2027-01-15T17:30"); // a Friday
    EXPECT_EQ(products(), (std::vector{101, 102}));
    perform("skip 1h; open contexts/contextMain; until modalSaleMainQueue/next; tap next");
    // Stops the test if the list is different, because the next lines take the second sale by its
    // index.
    ASSERT_EQ(products(), (std::vector{101, 105, 102}));

    int changes = 0;
    Game::Context<SalePackages>()->activeSalePackagesSorted()[1]->onUpdateAvailablilty.listen(
        nobody, [&](const auto &) { ++changes; });
    perform("tap modalSaleMainQueue/buy; tap claim; gone modalItemReceived; wait 0.5");
    EXPECT_EQ(changes, 1);
    // Product 105 was bought at about 18:30 and rests for an hour, so it is still absent after 59
    // minutes. Five hours later it is past midnight: 105 is back, and 103 has taken the place of
    // 102.
    perform("skip 59m");
    EXPECT_EQ(products(), (std::vector{101, 102}));
    perform("skip 5h");
    EXPECT_EQ(products(), (std::vector{101, 105, 103}));
}

TEST_F(SalePackagesTest, ShowsANewcomerOneSaleNowAndThen) {
    start("--player regular");
    for (const int wins : {19, 20, 21, 30, 31, 49}) {
        (*Game::Me())["stats"]->get({"wins"})->set("c", wins);
        // Of these numbers only 20 and 30 are multiples of ten, and only they bring the sale.
        EXPECT_EQ(products(), wins % 10 == 0 ? std::vector{101} : std::vector<int>()) << wins;
    }
}

// Of three sales, the last costs 150 gems and nothing else is asked.
TEST_F(SalePackagesTest, WhatComesByItselfIsNotBoughtByATapOnWhatWasThere) {
    // A place on the screen and not a button's name, so that the tap hits whichever sale is there
    // at that moment.
    const std::string buy = "tap 50% 79%";
    const auto open = [&] {
        start("--player shopper --platform GooglePlay --time 2027-03-09T10:00; own currencies 1 500");
        perform("tap modalSaleMainQueue/next");
    };
    open();
    perform("open contexts/contextMain; until modalSaleMainQueue; wait 0.5; " + buy +
            "; wait 2; expect navigation Deal 1 of 3");
    EXPECT_EQ(held("iaps", "101", "buys"), 0) << "it has just come";

    open();
    // After five seconds the pop-up turns by itself from the second sale to the third. Taps that
    // come right after that are ignored, and a little later the same tap buys for 150 gems.
    perform("wait 5.2; expect navigation Deal 3 of 3; " + buy + "; wait 0.3; " + buy + "; wait 0.5");
    EXPECT_EQ(held("currencies", "1"), 500) << "it has just turned";
    perform(buy + "; tap claim; gone modalSaleMainQueue");
    EXPECT_EQ(held("currencies", "1"), 350);

    open();
    // A drag that ends where it began is a long press, here from 4.9 to 5.2 seconds and so across
    // the turn. It buys the sale on which the finger came down, 104, and not the one under it at
    // the end.
    perform("wait 4.9; drag 50% 79% 50% 79% 0.3; tap claim; gone modalItemReceived");
    EXPECT_EQ(held("iaps", "104", "buys"), 1) << "the finger was down before it turned";

    open();
    perform("tap modalSaleMainQueue/next; " + buy + "; tap claim; gone modalSaleMainQueue");
    EXPECT_EQ(held("currencies", "1"), 350) << "the player has turned to it";
}

TEST_F(SalePackagesTest, ASaleThatEndsLeavesTheScreen) {
    start("--player shopper --platform GooglePlay --time 2027-01-15T23:58 --store cancelled");
    perform("tap modalSaleMainQueue/previous; wait 0.5; expect navigation Deal 3 of 3");
    // Five minutes on from 23:58 it is the next day and the third sale is over. It may stay behind
    // the message but must be gone once that is closed.
    perform("tap modalSaleMainQueue/buy; until modalMessage/okay; skip 5m; tap modalMessage/okay; wait 0.5");
    EXPECT_FALSE(stage.driver().shows("modalSaleMainQueue", "of 3"));
}

TEST_F(SalePackagesTest, ASaleThatEndsWhileItIsBeingPaidIsBought) {
    start("--player shopper --platform GooglePlay --time 2027-01-15T23:58");
    // Midnight passes after the tap but before the payment is through. The sale has to stay in the
    // pop-up until then, or the player would pay for nothing.
    perform("tap modalSaleMainQueue/previous; wait 0.5; tap modalSaleMainQueue/buy; wait 0.2; skip 5m; wait 0.1");
    perform("expect navigation Deal 3 of 3; tap claim; gone modalSaleMainQueue");
    EXPECT_EQ(held("iaps", "102", "buys"), 1);
}

TEST_F(SalePackagesTest, ShowsThePayoutThoughThePopUpWasClosed) {
    start("--player shopper --platform GooglePlay");
    perform("network late; tap modalSaleMainQueue/buy; tap modalSaleMainQueue/close; wait 12");
    perform("tap modalItemReceived/claim; gone modalItemReceived; wait 1");
    // 120 gems at first and 200 from the sale.
    EXPECT_EQ(shown(1), 320);
}

TEST_F(SalePackagesTest, SaysWhenASaleThatCoolsDownComesBack) {
    start("--player shopper --platform GooglePlay --time 2027-01-15T18:30");
    const auto cell = Template::load("chicklet/chickletShopSale")->make(Game::Context());
    perform("tap modalSaleMainQueue/close; wait 0.5");
    const auto sale = Game::Context<SalePackages>()->activeSalePackagesSorted()[1];
    cell->component<TieInDispatcher>()->dispatch(ValueMap{{"sale", Value::of(sale)}, {"sort", 0}});
    perform("tap chickletShopSale/buy; tap claim; gone modalItemReceived; tap chickletShopSale/buy");
    // Bought a moment ago with an hour's rest, so the time left is just under 60 minutes and is
    // rounded down.
    perform("until modalMessage/okay; expect modalMessage again in 59 minutes");
}

TEST_F(SalePackagesTest, SellsFromACellOnceForADoubleTap) {
    start("--player shopper --platform GooglePlay --time 2026-12-25T19:00");
    perform("tap modalSaleMainQueue/close; wait 0.5");
    const auto cell = Template::load("chicklet/chickletShopSale")->make(Game::Context());
    const auto sale = Game::Context<SalePackages>()->getSpecificSale(1);
    cell->component<TieInDispatcher>()->dispatch(ValueMap{{"sale", Value::of(sale)}, {"sort", 0}});
    perform("wait 0.2");
    // Called directly, with no time passing between the two, so the second tap comes before
    // anything could have been answered. 320 gems are one payout of 200 on top of 120; two would
    // make 520.
    cell->component<ChickletShopSale>()->tapBuy();
    cell->component<ChickletShopSale>()->tapBuy();
    perform("tap claim; gone modalItemReceived; tap chickletShopSale/buy; until modalMessage/okay");
    perform("expect modalMessage buy limit");
    EXPECT_EQ(shown(1), 320);
}

TEST_F(SalePackagesTest, OffersSalesBetweenTwoGames) {
    perform("options --level 912 --player customer; play all; tap buttonNext; tap modalSaleMainQueue/buy; tap claim");
    // Playing on proves that the pop-up has given way to the next game.
    perform("gone modalSaleMainQueue; wait 1; play 1");
    EXPECT_EQ(held("sale_packages", "1", "buys"), 1);
}

TEST_F(SalePackagesTest, ClosesAnEmptyPopUpAfterItsCallerIsReady) {
    start("--player regular");
    bool closed = false;
    // With nothing to sell the pop-up closes itself, but not yet inside Make: the caller can only
    // listen once it has the pop-up in hand, and would otherwise miss the event.
    ModalSaleMainQueue::Make()->onClose.listen(nobody, [&] { closed = true; });
    perform("wait 0.1");
    EXPECT_TRUE(closed);
}

} // namespace
