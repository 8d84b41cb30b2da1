/*
 * Compares free text with the analytics name made of it: spaces become underscores, other signs
 * drop out, and a leading digit gets a prefix.
 */
#include "core/reporting/MarketingEvents.h"

#include <gtest/gtest.h>

TEST(MilestonesTest, AnalyticsNamesAreSafe) {
    // The signs @, [, ` and { are the direct neighbours of the ASCII letters, where a range off by
    // one would show.
    const std::pair<const char *, const char *> names[] = {
        {"Level 3 won!", "Level_3_won"}, {"3 wins", "fire_3_wins"}, {"_é", "_"}, {"@[`{", ""}, {"", ""}};
    for (const auto &[name, safe] : names)
        EXPECT_EQ(Helpers::ToAnalyticsSafeName(name), safe);
}
