#include "engine/value/Pattern.h"

using engine::Pattern;

TEST(Pattern, findsCardPlacesThatStandAlone) {
    const Pattern place(R"((?<![a-zA-Z0-9>"])([a-eA-E][0-5])(?![a-zA-Z0-9<"]))");
    ASSERT_EQ(place.error(), "");
    const auto matches = place.findAll("ü A1, b2 and xC3, then \"D4\" <b>E5</b> e0");
    ASSERT_EQ(matches.size(), 3u);
    EXPECT_EQ(matches[0].position, 3u);
    EXPECT_EQ(matches[1].groups.at(0), "b2");
    EXPECT_EQ(matches[2].text, "e0");
    EXPECT_EQ(place.replaceAll("ü A1 b2 c", "<link=$1>$0</link>"), "ü <link=A1>A1</link> <link=b2>b2</link> c");
}

TEST(Pattern, handlesGroupsLetterCaseAndEmptyMatches) {
    EXPECT_TRUE(Pattern("^ÄHRE$", Pattern::Letters::AnyCase).matches("ähre"));
    EXPECT_FALSE(Pattern("^ÄHRE$").matches("ähre"));
    const auto match = Pattern("(a)|(b)|(c)").find("xb");
    ASSERT_TRUE(match);
    EXPECT_EQ(match->groups, (std::vector<std::string_view>{"", "b", ""}));
    EXPECT_EQ(Pattern("x*").findAll("äx").size(), 3u);
    EXPECT_EQ(Pattern("x*").replaceAll("äb", "-"), "-ä-b-");
    EXPECT_EQ(
        Pattern("(o)").replaceAll("foo", "$1$1$1$1$1$1$1$1$1$1$1$1$1$1$1$1$1$1$1$1$1$1$1$1$1$1$1$1$1$1$1$1$1$1$1$1"),
        "f" + std::string(72, 'o'));
}

TEST(Pattern, survivesWrongExpressionsWrongTextsAndEndlessSearches) {
    const Pattern wrong("(a");
    EXPECT_NE(wrong.error(), "");
    EXPECT_FALSE(wrong.matches("a"));
    EXPECT_EQ(wrong.replaceAll("a", "b"), "a");
    EXPECT_TRUE(Pattern("gold").matches("\xFF gold"));
    EXPECT_EQ(Pattern("gold").replaceAll("\xFF gold", "x"), "\xFF x");
    EXPECT_FALSE(Pattern("^(a+)+$").matches(std::string(5000, 'a') + "b"));
}
