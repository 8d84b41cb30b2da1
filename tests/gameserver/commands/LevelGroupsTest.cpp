/*
 * Wins games under a clock that the tests move, and checks which group of levels pays, when, and
 * how often. Wins raise daily_level, GameLevelGroupClaim pays a group once its levels are done,
 * and a gift left unclaimed comes as a letter on the next day. The later tests put the clock wrong
 * and right again, where neither levels nor gifts may be lost or counted twice.
 */
#include "engine/value/Convert.h"
#include "tests/gameserver/TablesFixture.h"

using LevelGroupsTest = TablesFixture;

TEST_F(LevelGroupsTest, PaysEachGroupOnceInATournamentWhenItsLastLevelIsWon) {
    table("level_groups", "id|level_count|payout\n1|2|gives 7 gems\n2|1|gives 30 gems");
    start();
    // Gives the gems gained, or the reason for the refusal, so one comparison covers both. With
    // groups of 2 and 1 levels, the second win pays 7 and the third 30.
    const auto claim = [&] {
        const std::int64_t before = client->number("currencies", "1", "amount");
        const std::string why = refusal("GameLevelGroupClaim");
        return why.empty() ? std::to_string(client->number("currencies", "1", "amount") - before) : why;
    };
    win(*client);
    EXPECT_EQ(claim(), "no gift is waiting");
    win(*client);
    EXPECT_EQ(claim(), "7");
    EXPECT_EQ(claim(), "no gift is waiting");
    win(*client);
    EXPECT_EQ(claim(), "30");
    EXPECT_EQ(claim(), "no gift is waiting");

    clock.step(24 * 60 * 60);
    client->start();
    EXPECT_EQ(claim(), "no gift is waiting") << "yesterday's levels don't count";
    win(*client);
    win(*client);
    EXPECT_EQ(claim(), "7");
}

// A new day brings a level of its own: 4 wins, 1 for day 2, 4 wins and 1 for day 3 make the 10 of
// the first group. The count then begins anew, which is why it is 7 gems each time and never the
// 30 of the second group.
TEST_F(LevelGroupsTest, BringAGiftEverySecondDayToWhoWinsFourGamesADay) {
    table("level_groups", "id|level_count|payout\n1|10|gives 7 gems\n2|10|gives 30 gems");
    start();
    std::string gifts;
    for (int day = 1; day <= 9; ++day) {
        client->start();
        const std::int64_t before = client->number("currencies", "1", "amount");
        if (refusal("GameLevelGroupClaim").empty())
            gifts +=
                std::to_string(day) + ":" + std::to_string(client->number("currencies", "1", "amount") - before) + " ";
        for (int game = 0; game < 4; ++game)
            win(*client);
        EXPECT_EQ(refusal("GameLevelGroupClaim"), "no gift is waiting");
        clock.step(24 * 60 * 60);
    }
    EXPECT_EQ(gifts, "3:7 5:7 7:7 9:7 ");
}

TEST_F(LevelGroupsTest, SendsTheGiftsThatWaitAtTheEndOfTheDayOnce) {
    table("level_groups", "id|level_count|payout\n1|1|gives 7 gems\n2|1|gives 30 gems\n3|1|gives 90 gems");
    start();
    win(*client);
    // Three groups, three cases: the first is claimed, the second won but left waiting, the third
    // not won. Only the second may come by letter.
    EXPECT_EQ(refusal("GameLevelGroupClaim"), "");
    win(*client);
    clock.step(24 * 60 * 60);
    client->start();
    // The second start on the same day must not send the gift again. Attachments are joined below,
    // so a double would show.
    client->start();
    std::string gifts;
    for (const auto &[key, letter] : client->rows("messages"))
        if (engine::convert::toText(letter["body"]) == "3")
            gifts += letter["attachment"].text();
    EXPECT_EQ(gifts, server->tables().rows("level_groups")["2"]["payout"].text());
}

TEST_F(LevelGroupsTest, GoOnWhenAWrongClockIsPutRight) {
    table("level_groups", "id|level_count|payout\n1|1|gives 7 gems\n2|2|gives 30 gems");
    start();
    const double today = clock.utc();
    constexpr double year = 365 * 24 * 60 * 60;
    win(*client);
    EXPECT_EQ(refusal("GameLevelGroupClaim"), "");
    // On the wrong day a single win completes the first group again, but back on today that win
    // and that claim must not count.
    for (const double wrong : {today - year, today + year}) {
        clock.setUtc(wrong);
        win(*client);
        EXPECT_EQ(refusal("GameLevelGroupClaim"), "");
        clock.setUtc(today);
        EXPECT_EQ(refusal("GameLevelGroupClaim"), "no gift is waiting");
        win(*client);
    }
    // Level 1 and the three wins of today: one before the loop and one in each round. The first
    // took group 1, and the other two complete group 2, hence the 30 gems.
    EXPECT_EQ(client->number("users", "", "daily_level"), 4);
    const std::int64_t gems = client->number("currencies", "1", "amount");
    EXPECT_EQ(refusal("GameLevelGroupClaim"), "");
    EXPECT_EQ(client->number("currencies", "1", "amount"), gems + 30);
}

TEST_F(LevelGroupsTest, TakeNoLevelAndGiveNoneWhenAWrongClockIsPutRight) {
    table("level_groups", "id|level_count|payout\n1|10|gives 7 gems\n2|10|gives 30 gems");
    struct Visit {
        int day, wins, level; // as it is before the wins
    };
    // Levels follow from the last right day. In the first case the early look at day 1 shows 2,
    // yet after 5 wins on day 0 it shows 1 + 5 + 1 = 7. With the gift in reach, day 1 ends at 11,
    // so its 10 levels are used up and day 2 shows 11 - 10 + 1 = 2.
    const std::pair<const char *, std::vector<Visit>> cases[]{
        {"a day ahead, and again when that day comes", {{0, 0, 1}, {1, 0, 2}, {0, 5, 1}, {1, 0, 7}}},
        {"ahead, but not on the way back", {{0, 5, 1}, {1, 0, 7}, {0, 0, 6}, {1, 0, 7}, {0, 0, 6}}},
        {"ahead at the first start of a day", {{0, 5, 1}, {2, 0, 7}, {1, 2, 7}, {2, 0, 10}}},
        {"ahead, with the gift in reach", {{0, 9, 1}, {2, 0, 11}, {1, 0, 11}, {2, 0, 2}}},
        {"behind at the last start of a day", {{0, 3, 1}, {1, 5, 5}, {0, 0, 4}, {2, 0, 11}}},
        {"behind after visits without a win", {{0, 3, 1}, {1, 0, 5}, {2, 0, 6}, {3, 0, 7}, {1, 0, 5}, {3, 0, 7}}},
        {"behind", {{0, 5, 1}, {-1, 0, 6}, {0, 0, 6}, {-2, 0, 6}, {0, 0, 6}, {1, 0, 7}}},
        {"behind, with the gift taken", {{0, 10, 1}, {-1, 0, 1}, {0, 0, 11}}},
    };
    const double today = clock.utc();
    for (const auto &[clockIs, visits] : cases) {
        start();
        for (const Visit &visit : visits) {
            // Counted from the fixed today and not from the visit before, so the days may jump
            // both ways.
            clock.setUtc(today + visit.day * 24 * 60 * 60);
            // The client knows only what an answer has told it, so it must ask before the level is
            // read.
            client->ask("GetMe");
            EXPECT_EQ(client->number("users", "", "daily_level"), visit.level) << clockIs << ", day " << visit.day;
            for (int game = 0; game < visit.wins; ++game)
                win(*client);
        }
        // The next case must start on day 0 again, whatever day this one ended on.
        clock.setUtc(today);
    }
}
