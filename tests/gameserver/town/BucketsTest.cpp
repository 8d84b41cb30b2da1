/*
 * Draws players into the buckets of tests and reads the result back from the player's personal
 * row.
 */
#include "tests/gameserver/TablesFixture.h"

#include <map>

namespace {

class BucketsTest : public TablesFixture {
protected:
    std::string joins() { return client->rows("personal").at("")["bucket_joins"].text(); }
};

TEST_F(BucketsTest, PutsAPlayerIntoOneBucketOfEachOpenTestForGood) {
    // Bucket 10 has no weight, test 2 is closed, test 4 has no buckets, and test 3 opens with the
    // first win.
    table("bucket_tests", "id|active|req_ml\n1|1|\n2|0|\n3|1|needs 1 wins\n4|1|");
    table("bucket_test_buckets", "id|bucket_test|weight\n10|1|0\n11|1|3\n20|2|1\n30|3|1");
    start();
    EXPECT_EQ(joins(), "[[1,11]]");
    win(*client);
    client->ask("GetMe");
    client->ask("GetMe");
    EXPECT_EQ(joins(), "[[1,11],[3,30]]");
}

TEST_F(BucketsTest, SharesTheNewPlayersOutAmongTheBucketsOfTheShippedTest) {
    start();
    std::map<std::string, int> players;
    for (int i = 0; i < 12; ++i) {
        client.emplace(*server, "device" + std::to_string(i)).start();
        ++players[joins()];
    }
    EXPECT_EQ(players["[[1,1]]"] + players["[[1,2]]"], 12);
    // The product is above zero just when both buckets got a player.
    EXPECT_GT(players["[[1,1]]"] * players["[[1,2]]"], 0);
}

} // namespace
