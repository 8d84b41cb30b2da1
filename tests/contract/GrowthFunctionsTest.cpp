/*
 * Checks functions written as text, a name and its numbers parted by slashes, against results
 * worked out by hand. Unknown names give 0, while known names with unfit numbers throw.
 */
#include "contract/GrowthFunctions.h"
#include "engine/value/Convert.h"

#include <gtest/gtest.h>

TEST(FunctionsTest, GrowWithTheirArgument) {
    struct Case {
        const char *method;
        double x;
        double result;
    };
    // At 3, linear gives 10 + 5 * 3 = 25, expo 0 + 2 * 3^2 = 18 and triangular 1 + 2 * (1 + 2 + 3)
    // = 13. Points counts from 1; set counts from 0 and stops at its ends. Index takes pairs of
    // threshold and value: 3 lies between 0 and 5, so it gives 10.
    const Case cases[] = {
        {"linear/10/5", 3, 25},
        {"expo/0/2/2", 3, 18},
        {"triangular/1/2", 3, 13},
        {"static/4.5", 9, 4.5},
        {"points/5/6/7", 2, 6},
        {"set/5/6/7", 9, 7},
        {"set/5/6/7", -1, 5},
        {"set/5/6/7", 1, 6},
        {"index/0/10/5/20/10/30", 3, 10},
        {"index/0/10/5/20/10/30", 5, 20},
        {"index/0/10/5/20/10/30", 12, 30},
        {"index/0/10/5/20/10/30", -1, 30},
        {"index/3", 1, -1},
        {"12.5", 1, 12.5},
        {"letters", 1, 0},
        {"Linear/1/1", 1, 0},
        {"", 1, 0},
    };
    for (const Case &each : cases)
        EXPECT_EQ(Functions::run(each.method, each.x), each.result) << each.method << " of " << each.x;
    EXPECT_EQ(Functions::run(7, 1), 7);
    // The draw is random, so it is repeated; both ends of the range are allowed.
    for (int draw = 0; draw < 100; ++draw) {
        const double drawn = Functions::run("range/2/4", 0);
        EXPECT_TRUE(drawn == 2 || drawn == 3 || drawn == 4);
    }
}

TEST(FunctionsTest, FailLoudlyWhenMalformed) {
    for (const char *method : {"points/5/6", "linear/1", "linear/a/b", "index/0/1/5", "set"})
        EXPECT_THROW(Functions::run(method, 7), engine::convert::Failure) << method;
}

TEST(FunctionsTest, TellTheArgumentOfAResult) {
    // Undoes 1 + 2 * 3^3 = 55; the root may be slightly off, hence the tolerant comparison.
    EXPECT_DOUBLE_EQ(Functions::runInverse("expo/1/2/3", 55), 3);
    EXPECT_EQ(Functions::runInverse("linear/1/2", 5), -1);
    EXPECT_EQ(Functions::runInverse("set/1/2", 5), 5);
}
