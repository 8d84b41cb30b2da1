#include "tests/gameserver/TablesFixture.h"

using LevelGroupsTest = TablesFixture;

TEST_F(LevelGroupsTest, PaysEachGroupOnceInATournamentWhenItsLastLevelIsWon) {
    table("level_groups", "id|level_count|payout\n1|2|gives 7 gems\n2|1|gives 30 gems");
    start();
    const auto claim = [&] {
        const std::int64_t before = client->number("currencies", "1", "amount");
        const std::string why = refusal("GameLevelGroupClaim");
        return why.empty() ? std::to_string(client->number("currencies", "1", "amount") - before) : why;
    };
    win(*client);
    EXPECT_EQ(claim(), "not reached");
    win(*client);
    EXPECT_EQ(claim(), "7");
    EXPECT_EQ(claim(), "not reached");
    win(*client);
    EXPECT_EQ(claim(), "30");
    EXPECT_EQ(claim(), "there is no further gift");

    clock.step(24 * 60 * 60);
    client->start();
    EXPECT_EQ(claim(), "not reached") << "yesterday's levels don't count";
    win(*client);
    win(*client);
    EXPECT_EQ(claim(), "7");
}
