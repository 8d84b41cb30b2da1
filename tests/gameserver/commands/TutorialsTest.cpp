// The server gates, counts and marks tutorials.
#include "tests/gameserver/TablesFixture.h"

using TutorialsTest = TablesFixture;

TEST_F(TutorialsTest, StartsOnlyWhatIsOfferedAndUnseen) {
    // The columns decide together: "twice" may start two times, -1 and 0 set no limit, and "intro"
    // and "intro_v2" share the key intro.
    table("tutorials", "id|key_name|asset_name|active|req_ml|max_starts\n"
                       "1|twice|twice|1||2\n"
                       "2|off|off|0||-1\n"
                       "3|later|later|1|needs 3 wins|-1\n"
                       "4|intro|intro|1||-1\n"
                       "5|intro|intro_v2|1||0\n"
                       "6|vault|intro_vault|1||0");
    start();
    const auto starts = [&](const char *name) {
        return refusal("TutorialStart", {{"tutorial", name}, {"key", ""}}).empty();
    };
    for (const char *name : {"twice", "twice", "intro", "intro", "intro_v2", "intro_v2"})
        EXPECT_TRUE(starts(name)) << name;
    // Marks the key as seen, so "intro_v2" is refused too. "intro_vault" has the key vault and
    // still starts: keys are compared, not beginnings of names.
    EXPECT_EQ(refusal("TutorialSeen2", {{"tutorial", "intro"}}), "");
    for (const char *name : {"twice", "off", "later", "unknown", "intro", "intro_v2"})
        EXPECT_FALSE(starts(name)) << name;
    EXPECT_TRUE(starts("intro_vault"));
}
