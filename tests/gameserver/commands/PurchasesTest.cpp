/*
 * Follows purchases from the announcement to the payout, for real money and for the money of the
 * game. The constructor writes small tables of products and sales before the server starts, and
 * helpers send the commands and return the refusal, which is empty on success. The tests show that
 * an announcement may be refused, while a valid payment is granted once, even for a product no
 * longer sold. The last two check that a purchase goes through only at the price and payout the
 * player was shown.
 */
#include "contract/AnswerCode.h"
#include "contract/ShownPrice.h"
#include "engine/value/Digest.h"
#include "gameserver/Limits.h"
#include "gameserver/store/Rows.h"
#include "tests/gameserver/TablesFixture.h"

namespace {

class PurchasesTest : public TablesFixture {
protected:
    PurchasesTest() {
        table("iaps", "id|active|sale_package|play_package|payout\n"
                      "1|1|0|small|gives 100 coins\n2|1|1|deal|gives 1000 coins\n3|0|0|retired|gives 5 coins");
        // Sale 1 returns every day and is tied to product 2. Sale 2 costs gems and has a pause of
        // 60 seconds. Sale 3 is hidden until the player has five wins.
        table("sales", "id|iap|cost|payout|max_buys|cooldown|visible_req|from|every|lasts\n"
                       "1|2|||1|0||2020-01-01|1 day|1 day\n"
                       "2||needs 8 gems|gives 30 coins|-1|60||||\n"
                       "3||needs 1 gems|gives 30 coins|-1|0|needs 5 wins|||");
        start();
    }
    // The sale is put into the JSON as a bare number, so it must be given in digits. 0 stands for
    // a purchase without a sale.
    std::string announce(const std::string &product, const std::string &sale) {
        return refusal("IAPInitiate", {{"typeId", product}, {"params", "{\"salePackageId\":" + sale + "}"}});
    }
    std::string restore(const std::string &product, const std::string &proof) {
        return refusal("IAPRestoreNative", {{"typeId", product}, {"payload", proof}});
    }
    // Gives the id of a sale by its place in the list. For the daily sale, place 0 is today's and
    // place 1 tomorrow's, each with an id of its own.
    std::string listed(std::size_t place) {
        return std::to_string(client->ask("SalePackagesGet")["sales"].list()[place]["id"].integer());
    }
};

TEST_F(PurchasesTest, GrantsNothingThatWasNotPaid) {
    const auto web = [](const std::string &status, const std::string &product) {
        return engine::digest::base64Encode(R"({"payment_id":"7","status":")" + status + R"(","product":"iap.php?p=)" +
                                            product + "\"}");
    };
    // Each proof fails in its own way: empty or unreadable, for another product, without a payment
    // id, not completed yet, or from an unknown store.
    for (const std::string &proof :
         {std::string(), std::string("paid"), Client::receipt("a", "small"), Client::receipt("", "deal"),
          web("initiated", "2"), web("completed", "1"), std::string(R"({"Store":"fake"})")})
        EXPECT_NE(restore("2", proof), "") << proof;
    EXPECT_EQ(client->coins(), 200);
    // The same payment id was refused above while it was unfinished or for another product. Those
    // tries must not use it up.
    EXPECT_EQ(restore("2", web("completed", "2")), "");
    EXPECT_EQ(client->coins(), 1200);
}

TEST_F(PurchasesTest, RefusesBeforeThePaymentAndNeverAfterIt) {
    const std::string today = listed(0), tomorrow = listed(1);
    EXPECT_EQ(announce("3", "0"), "not on sale");
    EXPECT_EQ(announce("2", "0"), "no such offer");
    EXPECT_EQ(announce("2", tomorrow), "not on sale");
    EXPECT_EQ(announce("1", today), "not what is on sale");
    EXPECT_EQ(announce("2", today), "");
    EXPECT_EQ(restore("2", Client::receipt("a", "deal")), "");
    EXPECT_EQ(announce("2", today), "bought out");
    // The sale allows one purchase and product 3 isn't active, yet both payments are granted,
    // since the money has already been taken. The sum is 200 + 1000 + 1000 + 5 = 2205.
    EXPECT_EQ(restore("2", Client::receipt("b", "deal")), "");
    EXPECT_EQ(restore("3", Client::receipt("c", "retired")), "");
    EXPECT_EQ(client->coins(), 2205);
}

TEST_F(PurchasesTest, GrantsAPaymentToOnePlayer) {
    Client other(*server, "other");
    other.start();
    restore("1", Client::receipt("a", "small"));
    other.ask("IAPRestoreNative", {{"typeId", "1"}, {"payload", Client::receipt("a", "small")}});
    EXPECT_EQ(client->coins(), 300);
    EXPECT_EQ(other.coins(), 200);
}

// Each payment is remembered for ever, so a stranger may not invent them without end.
TEST_F(PurchasesTest, PutsOffWhatIsPaidTooOftenInAnHour) {
    const auto pay = [&](int payment) { return restore("1", Client::receipt(std::to_string(payment), "small")); };
    const int most = gameserver::limits::paymentsOfPlayerAndHour;
    // Stops one short of the limit, to show that the last payment can still be announced and made.
    for (int payment = 1; payment < most; ++payment)
        ASSERT_EQ(pay(payment), "");
    EXPECT_EQ(announce("1", "0"), "");
    EXPECT_EQ(pay(most), "");
    EXPECT_EQ(announce("1", "0"), "too many payments in this hour");
    // Tried twice, because putting a payment off must not mark it as paid. The same payment is
    // granted once the hour is over.
    for (int again = 0; again < 2; ++again)
        EXPECT_EQ(pay(most + 1), "too many payments in this hour");
    // A payment known from before is confirmed even at the limit and adds no coins, as the sum
    // below shows.
    EXPECT_EQ(pay(1), "") << "its store may forget it";
    EXPECT_EQ(client->coins(), 200 + 100 * most);

    clock.step(60 * 60);
    EXPECT_EQ(announce("1", "0"), "");
    for (int payment = most + 1; payment <= 2 * most; ++payment)
        ASSERT_EQ(pay(payment), "");
    // The payments now seem to lie a day ahead. They must not count towards this hour, or the
    // player would be shut out until the clock has caught up.
    clock.setUtc(clock.utc() - 24 * 60 * 60); // it was wrong
    EXPECT_EQ(announce("1", "0"), "");
    EXPECT_EQ(pay(2 * most + 1), "");
    EXPECT_EQ(client->coins(), 200 + 100 * (2 * most + 1));
}

TEST_F(PurchasesTest, SellsASaleForTheGamesMoney) {
    const auto buy = [&](const std::string &sale) { return refusal("SalePackageBuy", {{"salePackageId", sale}}); };
    EXPECT_EQ(buy(listed(0)), "not for the game's money");
    EXPECT_EQ(buy("3"), "not on sale");
    EXPECT_EQ(buy("2"), "");
    // The pause refuses the second purchase before anything is charged: only 8 of the 20 gems are
    // gone, and 30 coins were added once.
    EXPECT_EQ(buy("2"), "too early");
    EXPECT_EQ(client->coins(), 230);
    EXPECT_EQ(client->number("currencies", "1", "amount"), 12);
}

// A page may show the prices from before a restart.
TEST_F(PurchasesTest, ChargesOnlyThePriceThatThePlayerHasSeen) {
    server->withPlayer(std::stoll(client->id()), [](gameserver::Rows &rows, std::int64_t player) {
        rows.at({"user", player, "currencies", "1"}).set("amount", 100);
        // Empties two pockets, so that the command that buys them all has something to sell, for
        // 16 gems together.
        for (const char *pocket : {"3", "7"})
            rows.at({"user", player, "power_ups", pocket}).set("amount", 0);
    });
    const struct {
        const char *command;
        Client::Fields fields;
        int gems;
    } purchases[] = {{"SalePackageBuy", {{"salePackageId", "2"}}, 8},
                     {"CurrencyTopUp", {{"map", R"({"10":"1"})"}}, 8},
                     {"PocketBuyAll", {}, 16}};
    int left = 100;
    for (auto [command, fields, gems] : purchases) {
        // States one gem less than the price. The refusal must charge nothing, as the exact count
        // after the real purchase shows: 92, 84 and then 68 gems. The shown price stays the last
        // field, so that it can be replaced below.
        fields.emplace_back(ShownPrice::parameter, "currencies/1/amount=" + std::to_string(gems - 1));
        EXPECT_EQ(client->ask(command, fields)["code"].integer(), AnswerCode::PriceHasChanged) << command;
        fields.back().second = "currencies/1/amount=" + std::to_string(gems);
        EXPECT_EQ(refusal(command, fields), "") << command;
        EXPECT_EQ(client->number("currencies", "1", "amount"), left -= gems) << command;
    }
}

TEST_F(PurchasesTest, SellsOnlyThePayoutThatThePlayerHasSeen) {
    table("shop_items", "id|active|max_buys|pricing|cost|payout\n"
                        "1|1|-1|MML|needs 2 gems|gives 7 wild, 20 coins, linear/3/2 wild\n");
    start();
    // Asked for again because the server was started anew with another table.
    const std::string sale = std::to_string(client->ask("SalePackagesGet")["sales"].list()[0]["id"].integer());
    const struct {
        const char *command;
        Client::Fields fields;
        // Amounts of the same thing are added up before they are compared: 7 wild and the 5 of the
        // linear part are shown as 12.
        std::string payout;
    } purchases[] = {{"ShopBuy", {{"id", "1"}}, "currencies/2/amount=20 power_ups/1/amount=12"},
                     {"SalePackageBuy", {{"salePackageId", "2"}}, "currencies/2/amount=30"}};
    for (auto [command, fields, payout] : purchases) {
        SCOPED_TRACE(command);
        // The added 0 makes 120 out of 12 and 300 out of 30, so the shown payout is higher than
        // the real one.
        fields.emplace_back(ShownPrice::payout, payout + "0");
        EXPECT_EQ(client->ask(command, fields)["code"].integer(), AnswerCode::PriceHasChanged);
        fields.back().second = payout;
        EXPECT_EQ(refusal(command, fields), "");
    }
    // With real money the payout is checked at the announcement, before the player pays. Sale 1
    // has no payout of its own, so the 1000 coins of product 2 are the right answer.
    const auto announce = [&](const std::string &payout) {
        return refusal(
            "IAPInitiate",
            {{"typeId", "2"}, {"params", R"({"salePackageId":)" + sale + R"(,"shownPayout":")" + payout + "\"}"}});
    };
    EXPECT_EQ(announce("currencies/2/amount=900"), "the offer has changed");
    EXPECT_EQ(announce("currencies/2/amount=1000"), "");
}

} // namespace
