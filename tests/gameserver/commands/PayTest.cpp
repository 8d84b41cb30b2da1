// The server pays what was earned, once, and charges what things cost.
#include "contract/AnswerCode.h"
#include "contract/Trap.h"
#include "engine/value/Convert.h"
#include "engine/value/Json.h"
#include "gameserver/rules/Tables.h"
#include "gameserver/store/Rows.h"
#include "tests/gameserver/TablesFixture.h"

using PayTest = TablesFixture;
using engine::Value;

namespace {

struct BestGame {
    std::int64_t points = 0;
    double seconds = 0;
};

// All cards in one streak, at ten taps a second, by a player of the highest level who uses each power-up of the bar at
// once, hits every bullseye, and doubles it all twice.
BestGame bestGameOf(const Value &level, const gameserver::Tables &tables) {
    const auto setting = [&](std::string_view name) { return tables.setting(name).integer(); };
    // Takes the greatest value of a column among the rows that pass the test. It starts from 0, so
    // the result is 0 when no row passes.
    const auto highest = [&](std::string_view table, std::string_view column, const auto &counts) {
        std::int64_t most = 0;
        for (const auto [id, row] : tables.rows(table))
            if (counts(row))
                most = std::max(most, row[column].integer());
        return most;
    };
    constexpr int cardsOfPocketPower = 4;
    std::int64_t plays = cardsOfPocketPower;
    // A card with the Horse trap counts as two plays. A layout of ten cards with one such card
    // gives 4 + 9 + 2 = 15 plays.
    for (const Value &round : engine::json::decode(level["layout"].text())["rounds"].list())
        for (const Value &card : round.list())
            plays += card["trap"].integer() == int(Trap::Horse) ? 2 : 1;

    std::int64_t points = setting("points_of_reveal") +
                          plays * highest("player_levels", "xp_per_card", [](const Value &) { return true; });
    // Each play adds the best bonus that the streak has reached by then, so a bonus for length 3
    // is added at the third play and again at each later one until a higher bonus replaces it.
    for (std::int64_t streak = 1; streak <= plays; ++streak)
        points += highest("streak_bonus", "xp_bonus",
                          [&](const Value &bonus) { return bonus["streak_length"].integer() <= streak; });
    // The division drops an unfinished charge. With 15 plays and a power-up ready after 6, there
    // are two draws, which add 1 + 2 = 3 quickdraw bonuses and two bullseyes.
    for (std::int64_t draw = 1; draw <= plays / setting("powerup_ready_count"); ++draw)
        points += draw * setting("quickdraw_bonus") + setting("points_of_bullseye");
    const engine::ValueList cashed = engine::json::decode(tables.setting("points_of_remaining_cards").text()).list();
    // Cards left in the stack are paid from the list in order, and those beyond its end take its
    // last entry. The list needs at least one entry, or there is no last one to take.
    for (std::int64_t card = 0; card < level["face_down_stack"].integer(); ++card)
        points += cashed[std::min(std::size_t(card), cashed.size() - 1)].integer();
    return {.points = 4 * points, .seconds = double(plays) / 10};
}

} // namespace

TEST_F(PayTest, PaysTheRewardsOfTheHerdsThatRan) {
    start();
    // Plays one game in which the given herds are used, claims the coins at its end and returns
    // what the purse gained.
    const auto earned = [&](const std::vector<std::string> &herds, const std::string &coins) {
        const std::int64_t before = client->coins();
        client->ask("GameBefore");
        for (const std::string &herd : herds)
            client->ask("GamePowerupUse", {{"powerUpType", herd}, {"powerUpUses", "1"}});
        // The amount is put into the JSON without quotes, so that "1e300" reaches the server as a
        // number far beyond the range of a 64-bit integer.
        const std::string token = R"({"type":"cell","rowSet":"currencies","rowKey":"2","column":"amount","target":)";
        client->report("GameAfterWin", {{"powerupRewards", "[" + token + coins + "}]"}});
        return client->coins() - before;
    };
    // A claim is paid up to 10 coins for each herd used. Two herds that claim 10 get 10, two that
    // claim 1e300 are cut to 20, and a game without a herd gets nothing.
    EXPECT_EQ(earned({"17"}, "10"), 10);
    EXPECT_EQ(earned({"17", "19"}, "10"), 10);
    EXPECT_EQ(earned({"17", "19"}, "1e300"), 20);
    EXPECT_EQ(earned({}, "10"), 0);
}

TEST_F(PayTest, CountsAllCoinsThatAGameBroughtThoughSomeWereSpentInIt) {
    start();
    client->ask("GameBefore");
    // The power-ups already owned have to go first, because only a use beyond them costs coins.
    for (int use = 0; client->number("power_ups", "10", "amount") > 0; ++use)
        client->ask("GamePowerupUse", {{"powerUpType", "10"}, {"powerUpUses", "1"}});
    client->ask("GamePowerupUse", {{"powerUpType", "10"}, {"powerUpUses", "1"}}); // 10 coins
    const std::int64_t before = client->coins();
    const std::string stampede =
        R"([{"type":"cell","rowSet":"currencies","rowKey":"2","column":"amount","target":40}])";
    // The device reports the balance of the game: 7 coins found less 10 spent is -3. The purse
    // changes by -3, but the statistic must count the 7, so the server has to add its own record
    // of the spending.
    const engine::Value answer =
        client->report("GameAfterWin", {{"coinsFound", "-3"}, {"chest", "1"}, {"streakReward", stampede}});
    // The chest goes either into a pocket or, when there is no pocket for it, pays 30 coins at
    // once. Both outcomes are allowed for here.
    const int ofChest = answer["chestPocket"].integer() > 0 ? 0 : 30;
    EXPECT_EQ(client->coins(), before - 3 + 40 + ofChest);
    EXPECT_EQ(client->number("stats", "coins_brought_home", "c"), 7 + 40 + ofChest);
}

// The network held the first attempt back, and the second was answered.
TEST_F(PayTest, DoesNothingForTheLateFirstAttemptOfARefusedCommand) {
    start();
    EXPECT_EQ(client->report("GameAfterWin", {{"coinsFound", "50"}})["code"].integer(), 0);
    // The refused message is kept as it was sent. Sent again after a game has begun, it must be
    // refused once more. If it were carried out, it would end the new game and pay 50 coins, where
    // the real report brings 7 and makes 207.
    const engine::HttpMessage late = client->last();
    client->ask("GameBefore");
    EXPECT_EQ(client->send(late)["code"].integer(), 0);
    EXPECT_EQ(client->report("GameAfterWin", {{"coinsFound", "7"}})["code"].integer(), 1);
    EXPECT_EQ(client->coins(), 207);
}

// A game was killed at its end. Its device reports it at the next start, when another one may play already.
TEST_F(PayTest, PaysALateReportOnlyForItsOwnGame) {
    start();
    // The clock moves before each start, so that two games differ in their start time. That time
    // is what a report sends back to say which game it is about.
    const auto begin = [&] {
        clock.step(60);
        return engine::convert::toText(client->ask("GameBefore")["started"]);
    };
    const auto reportLate = [&](const std::string &game) {
        return client
            ->ask("GameAfterLoss", {{"points", "0"},
                                    {"coinsFound", "50"},
                                    {"chest", "0"},
                                    {"streakReward", "[]"},
                                    {"powerupRewards", "[]"},
                                    {"started", game}})["code"]
            .integer();
    };
    const std::string killed = begin();
    const std::string next = begin();
    // Gives the second game a minute to have earned its 50 coins in. A game of no length is paid
    // nothing.
    clock.step(60);
    // The first game was replaced when the second began, so its report is refused. The second is
    // paid once, and its repeated report is answered as claimed, which leaves 200 + 50 = 250.
    EXPECT_EQ(reportLate(killed), AnswerCode::Refused);
    EXPECT_EQ(reportLate(next), AnswerCode::Done);
    EXPECT_EQ(reportLate(next), AnswerCode::Claimed);
    EXPECT_EQ(client->coins(), 250);
}

TEST_F(PayTest, BelievesOnlyWhatAGameCanBringInItsTime) {
    start();
    // Two limits work together. In two seconds the rate counts, at 150,000 points and 100 coins a
    // second. In an hour that would allow 540,000,000 points and 360,000 coins, so the limits for
    // a whole game apply instead.
    const struct {
        double seconds;
        std::int64_t points, coins;
    } cases[] = {{0, 0, 0}, {2, 300'000, 200}, {3600, 1'000'000, 5000}};
    for (const auto &[seconds, points, coins] : cases) {
        SCOPED_TRACE(seconds);
        const std::int64_t before = client->coins();
        client->ask("GameBefore");
        clock.step(seconds);
        const engine::Value answer = client->ask("GameAfterLoss", {{"points", "100000000"},
                                                                   {"coinsFound", "100000000"},
                                                                   {"chest", "0"},
                                                                   {"streakReward", "[]"},
                                                                   {"powerupRewards", "[]"}});
        // A claim that is too high is cut down, not refused: the answer is the same as for a
        // believable game.
        EXPECT_EQ(answer["code"].integer(), 1);
        EXPECT_EQ(answer["totalScore"].integer() - answer["oldTotalScore"].integer(), points);
        EXPECT_EQ(client->coins() - before, coins);
    }
}

TEST_F(PayTest, BelievesTheBestGameOfEveryLevel) {
    // Reads the tables of the assets themselves instead of test rows. New levels or higher bonuses
    // that outgrow the two limits make this test fail, and then honest players would lose points.
    const gameserver::Tables tables(engine::Folder(assets), "");
    for (const auto [id, level] : tables.rows("levels")) {
        const BestGame best = bestGameOf(level, tables);
        EXPECT_LE(best.points, tables.setting("most_points_of_a_game").integer()) << "level " << id;
        // The seconds can't be 0, because the count of plays starts at 4, which makes 0.4 seconds
        // at the least.
        EXPECT_LE(double(best.points) / best.seconds, tables.setting("most_points_of_a_second").number())
            << "level " << id;
    }
}

TEST_F(PayTest, PaysNothingForAGameThatNobodyCanHavePlayed) {
    start();
    client->ask("GameBefore");
    // The clock stands still between start and end, so the game has lasted no time. The report is
    // still answered with code 1, but it brings no coins, no chest and no win.
    const engine::Value answer = client->ask("GameAfterWin", {{"points", "9"},
                                                              {"coinsFound", "9"},
                                                              {"chest", "1"},
                                                              {"stampedeMode", "1"},
                                                              {"quickDrawRewards", "4"},
                                                              {"streakReward", "[]"},
                                                              {"powerupRewards", "[]"}});
    EXPECT_EQ(answer["code"].integer(), 1);
    EXPECT_EQ(client->coins(), 200);
    EXPECT_EQ(client->number("currencies", "5", "amount"), 0);
    EXPECT_EQ(client->number("stats", "wins", "c"), 0);
}

TEST_F(PayTest, PaysAReceiptOnce) {
    table("iaps", "id|active|play_package|payout\n4|1|coins|gives 100 coins");
    start();
    const auto open = [&] { return std::to_string(client->ask("IAPInitiate", {{"typeId", "4"}})["logId"].integer()); };
    const auto pay = [&](const std::string &log, const std::string &receipt) {
        EXPECT_EQ(
            refusal("IAPProcess2", {{"payload", Client::receipt(receipt, "coins")}, {"logId", log}, {"typeId", "4"}}),
            "");
        return client->coins();
    };
    EXPECT_EQ(pay(open(), "first"), 300);
    const std::string next = open();
    // The used receipt is accepted without a refusal but pays nothing, and the purchase it was
    // sent for stays open. That is why the second receipt can still be paid under the same log
    // entry.
    EXPECT_EQ(pay(next, "first"), 300);
    EXPECT_EQ(pay(next, "second"), 400) << "the old receipt didn't use the purchase up";
}

TEST_F(PayTest, MarksOnlyTutorialsAsSeen) {
    table("tutorials", "id|asset_name\n1|tutorials/intro_v2");
    start();
    // The name comes from the device, and the refused ones below look like other fields of a
    // player. Only marks that belong to a tutorial may pass, and "intro" does so though the table
    // writes tutorials/intro_v2.
    for (const char *mark : {"seen_Intro_Step_1", "intro"})
        EXPECT_EQ(refusal("TutorialSeen2", {{"tutorial", mark}}), "");
    for (const char *column : {"referral_goals", "advent_2_level", "staging_server", ""})
        EXPECT_NE(refusal("TutorialSeen2", {{"tutorial", column}}), "") << column;
}

TEST_F(PayTest, DoublesTheLastGamesPointsForAnAdvertisement) {
    table("ad_placements", "id|active|max_daily|cooldown\n10|1|-1|0");
    start();
    const Client::Fields ad{{"placementId", "10"}};
    // This advertisement is watched before the win and must not count for it: the doubling is
    // refused until another one is watched after the game.
    client->ask("VideoAdWatched", ad);
    win(*client, {{"points", "5000"}, {"stampedeMode", "1"}});
    // Converting the tournament points in between must not take away what can be doubled, which is
    // still 5000 below.
    client->ask("PlayerConvertTournamentPoints");
    EXPECT_EQ(refusal("GamePointsDoubled"), "no advertisement was watched");
    client->ask("VideoAdWatched", ad);
    EXPECT_EQ(client->ask("GamePointsDoubled")["points"].integer(), 5000);
    EXPECT_EQ(client->number("stats", "points_scored", "c"), 10000);
    // Even with a new advertisement the same game can't be doubled twice.
    client->ask("VideoAdWatched", ad);
    EXPECT_EQ(refusal("GamePointsDoubled"), "no points to double");
}

TEST_F(PayTest, KeepsAdvertisementsToTheirTimes) {
    table("ad_placements", "id|active|max_daily|cooldown|req_ml\n1|1|-1|300\n2|1|-1|0\n3|1|-1|0|needs 1 win");
    start();
    const auto watch = [&](const char *placement) { return refusal("VideoAdWatched", {{"placementId", placement}}); };
    EXPECT_EQ(watch("3"), "not offered");
    EXPECT_EQ(watch("1"), "");
    // At 299 seconds the pause of 300 isn't over yet. One second later it is.
    clock.step(299);
    EXPECT_EQ(watch("1"), "too early");
    clock.step(1);
    EXPECT_EQ(watch("1"), "");
    // These 18 views and the two of placement 1 make 20, after which the day is full. The limit
    // counts all placements together and holds although max_daily is -1. Refused views don't
    // count.
    for (int views = 2; views < 20; ++views)
        EXPECT_EQ(watch("2"), "");
    EXPECT_EQ(watch("2"), "no more today");
}

TEST_F(PayTest, SellsOneItemForOneAdvertisement) {
    table("shop_items", "id|active|pricing|payout|max_buys|ad_placement\n1|1|AdView|gives 50 coins|-1|12");
    start();
    const Client::Fields item{{"id", "1"}};
    client->ask("VideoAdWatched", {{"placementId", "10"}});
    // The item names placement 12, so a view at placement 10 doesn't pay for it.
    EXPECT_EQ(refusal("ShopBuy", item), "no advertisement was watched");
    client->ask("VideoAdWatched", {{"placementId", "12"}});
    EXPECT_EQ(refusal("ShopBuy", item), "");
    EXPECT_EQ(refusal("ShopBuy", item), "no advertisement was watched");
    clock.step(300);
    // A view that names the item buys it at once and leaves nothing to spend, so the purchase
    // after it is refused. The two sales make 200 + 50 + 50 = 300 coins.
    client->ask("VideoAdWatched", {{"placementId", "12"}, {"shopItemId", "1"}});
    EXPECT_EQ(refusal("ShopBuy", item), "no advertisement was watched");
    EXPECT_EQ(client->coins(), 300);
}

TEST_F(PayTest, PricesPowerUpsByItsOwnCount) {
    table("power_ups", "id|in_game_cost\n1|needs linear/1/1 gems\n13|needs linear/1/1 gems");
    start();
    client->ask("GameBefore");
    // Returns the gems paid for five uses in a row, one digit for each use. A refused use shows as
    // 0, just like a free one.
    const auto prices = [&](const char *type, const char *claimedUses) {
        std::string paid;
        for (int use = 0; use < 5; ++use) {
            const std::int64_t before = client->number("currencies", "1", "amount");
            client->ask("GamePowerupUse", {{"powerUpType", type}, {"powerUpUses", claimedUses}});
            paid += std::to_string(before - client->number("currencies", "1", "amount"));
        }
        return paid;
    };
    // The first two wild cards are owned and free, yet they count, so the third use costs 3. That
    // makes 12 of the 20 gems.
    EXPECT_EQ(prices("1", "0"), "00345") << "owned wild cards raise the price too";
    // Here the free use doesn't count, and the paid ones cost 1, 2 and 3. Two gems are then left,
    // too few for the price of 4, so the last use shows 0. The claimed count changes nothing.
    EXPECT_EQ(prices("13", "-2147483648"), "01230");
}

TEST_F(PayTest, NamesTheFriendsWhoAreAhead) {
    start();
    Client other(*server, "other");
    other.start();
    win(other);
    client->ask("FriendListAsk", {{"userId", other.id()}});
    const auto named = [&] { return engine::json::encode(client->ask("GameBefore")["friendsCompleted"]); };
    // A request alone doesn't make a friend. The other player is named only after saying yes.
    EXPECT_EQ(named(), "[]");
    other.ask("FriendListReply", {{"userId", client->id()}, {"acceptValue", "1"}});
    EXPECT_EQ(named(), "[" + other.id() + "]");
    // With one win each, neither is ahead any more.
    win(*client);
    EXPECT_EQ(named(), "[]");
    client->ask("FriendListAsk", {{"userId", "1"}}); // a neighbour, who says yes after a while
    clock.step(30);
    client->ask("FriendListSync");
    EXPECT_EQ(named(), "[1]");
}

TEST_F(PayTest, TakesTheCoinsOfAKilledGameAtTheNextStartAndOnlyOnce) {
    table("power_ups", "id|in_game_cost\n10|needs 40 coins");
    for (const bool isReported : {false, true}) {
        start();
        client->ask("GameBefore");
        while (client->number("power_ups", "10", "amount") > 0)
            client->ask("GamePowerupUse", {{"powerUpType", "10"}, {"powerUpUses", "1"}});
        const std::int64_t before = client->coins();
        client->ask("GamePowerupUse", {{"powerUpType", "10"}, {"powerUpUses", "1"}});
        // The price of a use isn't taken from the purse during the game. It stays open until the
        // game ends or, if the game was killed, until the next session takes it.
        EXPECT_EQ(client->coins(), before);
        client->ask("LogSession", {{"distro", "Dev"}});
        EXPECT_EQ(client->coins(), before - 40);
        // A second session, a late report of -40 or a new game must not take the 40 coins again.
        client->ask("LogSession", {{"distro", "Dev"}});
        if (isReported)
            client->report("GameAfterLoss", {{"coinsFound", "-40"}});
        else
            client->ask("GameBefore");
        EXPECT_EQ(client->coins(), before - 40) << isReported;
    }
}

TEST_F(PayTest, SellsNoPocketCardDuringAGame) {
    start();
    client->ask("GameBefore");
    const Client::Fields use{{"powerUpType", "5"}, {"powerUpUses", "1"}};
    while (client->number("power_ups", "5", "amount") > 0)
        client->ask("GamePowerupUse", use);
    // Other power-ups are sold during a game when none is left, but this one is refused.
    EXPECT_EQ(refusal("GamePowerupUse", use), "none left");
}

TEST_F(PayTest, PacksHoldEachPowerUpAsOftenAsItsWeightSays) {
    table("power_ups", "id|active|rarity|draw_weight\n11|1|1|9\n14|0|1|90\n17|1|3|1");
    start();
    const auto owned = [&](const char *powerUp) { return client->number("power_ups", powerUp, "amount"); };
    const auto open = [&](std::int64_t epic, std::int64_t any) {
        // Writes both amounts straight into the player's rows. They replace what was there, so
        // each call opens just the given packs.
        server->withPlayer(std::stoll(client->id()), [=](gameserver::Rows &rows, std::int64_t player) {
            rows.at({"user", player, "currencies", "13"}).set("amount", epic);
            rows.at({"user", player, "currencies", "14"}).set("amount", any);
        });
        client->ask("PowerupConvert");
    };
    const std::int64_t common = owned("11"), inactive = owned("14"), epic = owned("17");
    open(5, 1000);
    EXPECT_EQ(owned("11") + owned("17"), common + epic + 1005);
    // The 5 epic packs can hold only power-up 17. In the others it has weight 1 against 9, which
    // makes 1000 / 10 = 100 more. The room of 50 is about five standard deviations, so chance
    // hardly fails the test.
    EXPECT_NEAR(double(owned("17") - epic), 105, 50);
    // Packs opened one by one must keep the same odds. If shares were merely rounded, a single
    // pack would give the common power-up each time and 17 would never gain its 50.
    for (int i = 0; i < 500; ++i)
        open(0, 1);
    EXPECT_EQ(owned("11") + owned("17"), common + epic + 1505);
    EXPECT_NEAR(double(owned("17") - epic), 155, 65);
    EXPECT_EQ(owned("14"), inactive);

    // As many as nobody can hoard are opened bit by bit.
    const std::int64_t before = owned("11") + owned("17"), most = 1'000'000'000'000'000;
    // One call opens no more than 10^15 packs, and the 3 beyond that must stay in the purse for
    // the next call.
    open(0, most + 3);
    EXPECT_EQ(owned("11") + owned("17"), before + most);
    EXPECT_NEAR(double(owned("17")) / double(most), 0.1, 0.0001);
    client->ask("PowerupConvert");
    EXPECT_EQ(owned("11") + owned("17"), before + most + 3);
    EXPECT_EQ(client->number("currencies", "14", "amount"), 0);
}
