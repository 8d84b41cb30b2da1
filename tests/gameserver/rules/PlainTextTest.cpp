#include "gameserver/rules/PlainText.h"

#include <gtest/gtest.h>

using gameserver::letterText;

TEST(PlainTextTest, KeepsMarksWithinTheirLine) {
    const std::string acute = "\u0301", joiner = "\u200D";
    EXPECT_EQ(letterText("Z" + acute + acute + acute + acute + acute + "o"), "Z" + acute + acute + "o");
    std::string hidden = "Z";
    for (int i = 0; i < 5; ++i)
        hidden += acute + joiner;
    EXPECT_EQ(letterText(hidden), hidden.substr(0, 1 + 2 * (acute + joiner).size()));
    // Vietnamese, Hebrew, a key's cap and a burning heart
    for (const char *usual :
         {"e\u0323\u0302", "\u05E9\u05C1\u05BC\u05B8", "1\uFE0F\u20E3", "\u2764\uFE0F\u200D\U0001F525"})
        EXPECT_EQ(letterText(usual), usual);
}
