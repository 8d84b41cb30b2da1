/*
 * Checks helpers that draw at random by rules that hold for practically every draw, since the
 * results themselves can't be foretold.
 */
#include "core/values/Chance.h"

#include <gtest/gtest.h>

#include <numeric>

TEST(ChanceTest, ValuesAreSplitWithoutLoss) {
    std::vector<int> parts = Helpers::distibuteValue(10, 3, 4);
    // Sorted, so that the order of the parts doesn't matter: with a soft minimum of 4, 10 splits
    // into 4, 4 and a rest of 2.
    std::sort(parts.begin(), parts.end());
    EXPECT_EQ(parts, (std::vector<int>{2, 4, 4}));
    EXPECT_TRUE(Helpers::distibuteValue(-5, 3, 0).empty());
    EXPECT_TRUE(Helpers::distibuteValue(0, 3, 2).empty());
    for (int value = 1; value < 200; ++value)
        for (int softMin : {0, 1, 7}) {
            parts = Helpers::distibuteValue(value, 5, softMin);
            EXPECT_EQ(std::accumulate(parts.begin(), parts.end(), 0), value);
            EXPECT_LE(parts.size(), 5u);
            // The minimum binds once the value is enough for all five parts; for a minimum of 7
            // that is from 35 on.
            EXPECT_TRUE(value < 5 * softMin || *std::min_element(parts.begin(), parts.end()) >= softMin);
        }
}

TEST(ChanceTest, RandomTextsHaveTheirLength) {
    EXPECT_EQ(Helpers::RandomString(40).size(), 40u);
    EXPECT_EQ(
        Helpers::RandomString(40).find_first_not_of("abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789"),
        std::string::npos);
    EXPECT_NE(Helpers::RandomString(40), Helpers::RandomString(40));
}

TEST(ChanceTest, NumbersAndTurnsCoverTheirWholeRange) {
    int below = 0, farthest = 0;
    for (int draw = 0; draw < 200; ++draw) {
        below += Helpers::RandomInt32() < 0;
        const glm::vec3 turn = Helpers::RandomEulerRotation();
        for (const float angle : {turn.x, turn.y, turn.z}) {
            EXPECT_TRUE(angle >= 0 && angle <= 360);
            farthest = std::max(farthest, int(angle));
        }
    }
    // About 100 of 200 draws should be negative. The limits lie some seven standard deviations
    // away, so chance alone hardly ever fails this.
    EXPECT_TRUE(below > 50 && below < 150) << below;
    EXPECT_GT(farthest, 300);
}
