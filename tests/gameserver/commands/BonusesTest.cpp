/*
 * Redeems bonus codes from a table and checks the answer codes, the coins paid and the one-time
 * bonus for notifications.
 */
#include "tests/gameserver/TablesFixture.h"

using BonusesTest = TablesFixture;

TEST_F(BonusesTest, PaysACodeOnceWhileItLasts) {
    table("../private/bonus_codes", "id|code|payout|until|players\n1|HOWDY|gives 30 coins\n"
                                    "2|OLD|gives 5 coins|2020-01-01\n3|1881|gives 7 coins||1");
    start();
    EXPECT_FALSE(client->tables().contains("bonus_codes"));
    const std::pair<const char *, int> tries[] = {{"", -2},    {"HOWD", -2}, {" how dy", 1}, {"HOWDY", -5},
                                                  {"old", -3}, {"1881", 1},  {"1881", -5}};
    // Spaces and case don't count in a code, so " how dy" pays as HOWDY. A repeat gives -5, an
    // unknown code -2 and one past its date -3.
    for (const auto &[code, expected] : tries)
        EXPECT_EQ(client->ask("BonusCode", {{"code", code}})["code"].integer(), expected) << code;
    // 200 at the start plus 30 and 7; the repeats added nothing.
    EXPECT_EQ(client->coins(), 237);

    Client other(*server, "other device");
    other.start();
    // The first device has used up the limit of one player, hence -4 and not -5.
    EXPECT_EQ(other.ask("BonusCode", {{"code", "1881"}})["code"].integer(), -4);
    EXPECT_EQ(other.ask("BonusCode", {{"code", "HOWDY"}})["code"].integer(), 1);
}

TEST_F(BonusesTest, TakesNoCodeWhoseEndCantBeRead) {
    table("../private/bonus_codes", "id|code|payout|until\n1|HOWDY|gives 30 coins|next week");
    EXPECT_THROW(start(), std::runtime_error);
}

TEST_F(BonusesTest, PaysForNotificationsOnce) {
    start();
    EXPECT_EQ(refusal("IOSNotifBonus"), "");
    EXPECT_EQ(refusal("IOSNotifBonus"), "claimed already");
    EXPECT_EQ(client->number("currencies", "1", "amount"), 30);
}
