/*
 * Checks the edit distance between two texts and the search for the closest text in a list.
 */
#include "core/values/ClosestMatch.h"

#include <gtest/gtest.h>

TEST(ClosestMatchTest, CountsChangedCharacters) {
    EXPECT_EQ(Helpers::LevenshteinDistance("kitten", "sitting"), 3);
    EXPECT_EQ(Helpers::LevenshteinDistance("", "abc"), 3);
    // In UTF-8 "ä" takes two bytes, but it counts as one change.
    EXPECT_EQ(Helpers::LevenshteinDistance("Täler", "Taler"), 1);
}

TEST(ClosestMatchTest, FindsWhatWasMeant) {
    EXPECT_EQ(Helpers::FindClosestMatchStringIndex("abc", {"ab", "abd", "abc"}), 2);
    // Both are one change away, and the earlier one wins a tie.
    EXPECT_EQ(Helpers::FindClosestMatchStringIndex("abc", {"abx", "aby"}), 0);
    EXPECT_EQ(Helpers::FindClosestMatchStringIndex("abc", {"ab", "a"}), 0);
    EXPECT_EQ(Helpers::FindClosestMatchString("button", {"buttonPlay", "buttons"}), "buttons");
}
