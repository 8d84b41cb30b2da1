// Goals and gifts: each is paid once, and leaves the rows so that the client doesn't ask again.
#include "tests/gameserver/TablesFixture.h"

using RewardsTest = TablesFixture;

// A mission counts from the moment its group was last reset, so a win from before the reset is
// worth nothing after it.
TEST_F(RewardsTest, PaysMissionsOnceUntilTheirGroupComesAnew) {
    table("mission_groups", "id|sync_interval\n1|3600");
    table("missions", "id|group|requires|payout\n5|1|needs 1 more win|gives 30 coins");
    start();
    const Client::Fields mission{{"missionType", "5"}};
    // Before the first MissionSync the group has no reset time, and none of its missions can be
    // claimed.
    EXPECT_EQ(refusal("MissionClaim", mission), "not active");
    client->ask("MissionSync");
    EXPECT_GT(client->number("mission_groups", "1", "last_reset_time"), 0);
    EXPECT_EQ(refusal("MissionClaim", mission), "not reached");
    win(*client);
    EXPECT_EQ(refusal("MissionClaim", mission), "");
    // A sync within the interval of 3600 seconds must leave the claimed mark alone, or the mission
    // would pay twice.
    client->ask("MissionSync");
    EXPECT_EQ(refusal("MissionClaim", mission), "claimed already");
    EXPECT_EQ(client->coins(), 230);
    // One second past the interval, so that this sync renews the group and clears the mark.
    clock.step(3601);
    client->ask("MissionSync");
    EXPECT_EQ(client->number("missions", "5", "claimed"), 0);
    EXPECT_EQ(refusal("MissionClaim", mission), "not reached") << "yesterday's win doesn't count";
    win(*client);
    EXPECT_EQ(refusal("MissionClaim", mission), "");
}

TEST_F(RewardsTest, TakesNoMissionThatWouldPayAgainForNothing) {
    // A goal of 0 more wins would be met again at each reset, so the table is refused as early as
    // start().
    table("missions", "id|group|requires|payout\n5|1|needs 0 more wins|gives 30 coins");
    EXPECT_THROW(start(), std::runtime_error);
}

TEST_F(RewardsTest, GivesOneLoginRewardADay) {
    // Group 1 has no end, group 2 ended at second 5, and group 3 loops but needs a win. Groups 1
    // and 2 share the rewards 3 and 6 by payout group 7, while reward 4 belongs to group 3.
    table("login_reward_groups", "id|payout_group|start_time|end_time|looping|req_ml\n"
                                 "1|7|0|-1\n2|7|0|5\n3|8|0|-1|1|needs 1 win");
    table("login_rewards", "id|group_id|payout\n3|7|gives 1 coin\n4|8|gives 100 coins\n6|7|gives 10 coins");
    start();
    const auto claim = [&] {
        client->ask("LoginRewardsGroupSync");
        return client->ask("LoginRewardsGroupClaim2", {{"row_id", "1"}})["reward_id"].integer();
    };
    // One reward a day in the order of the table: 3, then 6, then 0 because the group has none
    // left. The second claim of a day also gives 0, so the coins come to 200 + 1 + 10.
    for (const int reward : {3, 6, 0}) {
        EXPECT_EQ(claim(), reward);
        EXPECT_EQ(claim(), 0);
        clock.step(24 * 60 * 60);
    }
    EXPECT_EQ(client->coins(), 211);
    EXPECT_EQ(client->rows("login_reward_groups_2").size(), 2u) << "another group is over";

    const Client::Fields looping{{"row_id", "3"}};
    EXPECT_EQ(refusal("LoginRewardsGroupClaim2", looping), "not yet for this player");
    win(*client);
    const int before = client->coins();
    // The clock steps after each claim, also after the last one, so a full day has passed when the
    // loop ends and the next claim is due.
    for (int round = 1; round <= 2; ++round, clock.step(24 * 60 * 60))
        EXPECT_EQ(refusal("LoginRewardsGroupClaim2", looping), "");
    EXPECT_EQ(client->coins(), before + 200);

    // A clock that was a year ahead keeps nobody waiting for that year.
    clock.setUtc(clock.utc() + 365 * 24 * 60 * 60);
    EXPECT_EQ(refusal("LoginRewardsGroupClaim2", looping), "");
    // The last claim now lies a year in the future. Right after the sync it's still too early, but
    // a single day is enough to claim again.
    clock.setUtc(clock.utc() - 365 * 24 * 60 * 60);
    client->ask("LoginRewardsGroupSync");
    EXPECT_EQ(refusal("LoginRewardsGroupClaim2", looping), "too early");
    clock.step(24 * 60 * 60);
    EXPECT_EQ(refusal("LoginRewardsGroupClaim2", looping), "");
}

TEST_F(RewardsTest, KeepsUpWithWhatThePlayerHas) {
    table("currencies", "id|sync_frequency|sync_max\n2|0|0\n9|60|5");
    // Appended, so that the other settings of the fixture stay. The level is measured in currency
    // 2, the coins: 200 of them reach the 200 points of level 2 but not the 201 of level 3.
    table("settings", "9000|vip_currency|2", std::ios::app);
    table("vips", "id|points\n1|50\n2|200\n3|201");
    table("bucket_test_metrics", "id|type|ml\n17|Progress|needs 999 coins\n19|Goal|needs 20 gems");
    table("achievements", "id|requires|payout\n2|needs 200 coins|gives 1 gem");
    start();
    client->ask("VipLevelUp");
    EXPECT_EQ(client->number("users", "", "vip_level"), 2);
    // Each entry is a place and a metric. Progress stores the amount the player has, 200 coins, in
    // bt_m0; Goal stores 1 in bt_m2 because the 20 gems are there.
    client->ask("BucketTestingUpdate", {{"data", "0.17,2.19"}});
    EXPECT_EQ(client->number("personal", "", "bt_m0"), 200);
    EXPECT_EQ(client->number("personal", "", "bt_m2"), 1);
    EXPECT_EQ(refusal("BucketTestingUpdate", {{"data", "100000.17"}}), "broken form: data");
    // Builds a hundred entries for the places 0 to 99, which pass. One entry more breaks the form,
    // though its place is a known one.
    std::string each = "0.17";
    for (int place = 1; place < 100; ++place)
        each += "," + std::to_string(place) + ".17";
    EXPECT_EQ(refusal("BucketTestingUpdate", {{"data", each}}), "");
    EXPECT_EQ(refusal("BucketTestingUpdate", {{"data", each + ",0.17"}}), "broken form: data");
    EXPECT_EQ(refusal("AchievementClaim", {{"typeId", "2"}}), "");
    EXPECT_EQ(refusal("AchievementClaim", {{"typeId", "2"}}), "claimed already");
    client->ask("CurrencySync");
    // Currency 9 stands at its maximum of 5 although no time has passed since the start.
    EXPECT_EQ(client->number("currencies", "9", "amount"), 5);
    EXPECT_EQ(client->coins(), 200);
}

TEST_F(RewardsTest, RefillsFromTheMomentOfSpending) {
    table("currencies", "id|sync_frequency|sync_max|top_up_cost\n1|60|20\n10|0|0|needs 5 gems");
    start();
    // An hour with full gems must not be saved up: if the refill counted from the start, the five
    // gems spent next would be back at once.
    clock.step(3600);
    EXPECT_EQ(refusal("CurrencyTopUp", {{"map", R"({"10":"1"})"}}), "");
    // One gem comes for each full 60 seconds. After 150 seconds there are two, with 30 seconds
    // left over that aren't lost: 30 more make the third. An hour then stops at the maximum of 20.
    for (const auto &[seconds, gems] : {std::pair{0, 15}, {150, 17}, {30, 18}, {3600, 20}}) {
        clock.step(seconds);
        client->ask("CurrencySync");
        EXPECT_EQ(client->number("currencies", "1", "amount"), gems);
    }
}

TEST_F(RewardsTest, ClearsWhatEndedEventsLeftBehind) {
    // Written before start(), so that the player begins with items and a pending draw already in
    // the rows.
    std::ofstream(assets + "/newPlayer.json")
        << R"({"personal": {"": {"pending_draws": "[[1,5,1002]]", "pending_draw_count": 1}},
        "collection_items": {"12|3": {"amount": 2}}, "club_collection_items": {"4|9": {"amount": 1}}})";
    start();
    for (const auto &[command, items] :
         {std::pair{"CollectionItemScrap", "collection_items"}, {"ClubCollectionScrap", "club_collection_items"}}) {
        EXPECT_EQ(client->rows(items).size(), 1u);
        EXPECT_EQ(refusal(command), "");
        EXPECT_TRUE(client->rows(items).empty());
    }
    client->ask("ClubCollectionConfirm");
    EXPECT_EQ(client->number("personal", "", "pending_draw_count"), 0);
}
