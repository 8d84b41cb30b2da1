/*
 * Checks that letterText limits the marks piled on a letter yet leaves real words alone, and that
 * oneLine takes out control characters.
 */
#include "gameserver/rules/PlainText.h"

#include <gtest/gtest.h>

using gameserver::letterText;

TEST(PlainTextTest, KeepsMarksWithinTheirLine) {
    const std::string acute = "\u0301", joiner = "\u200D";
    // Of five accents on one letter, two remain.
    EXPECT_EQ(letterText("Z" + acute + acute + acute + acute + acute + "o"), "Z" + acute + acute + "o");
    std::string hidden = "Z";
    for (int i = 0; i < 5; ++i)
        hidden += acute + joiner;
    // Joiners between the accents don't start the count again. What remains is 1 + 2 * (2 + 3) =
    // 11 bytes.
    EXPECT_EQ(letterText(hidden), hidden.substr(0, 1 + 2 * (acute + joiner).size()));
    const std::string tone = "\u0E48";
    EXPECT_EQ(letterText("\u0E01" + tone + tone + tone), "\u0E01" + tone + tone);
}

TEST(PlainTextTest, LeavesTheWordsOfAllScriptsAsTheyAre) {
    for (const char *usual : {
             "e\u0323\u0302",                       // Vietnamese, with its accents apart
             "שִּׁבֹּלֶת",                                // Hebrew
             "اللَّٰه",                                // Arabic
             "छोड़ें",                                 // Hindi
             "ที่นี่",                                  // Thai
             "လျှို့ဝှက်",                                // Burmese
             "1\uFE0F\u20E3",                       // a key's cap
             "\u2764\uFE0F\u200D\U0001F525",        // a burning heart
             "👩🏽‍❤️‍💋‍👨🏿", // a kiss
         })
        EXPECT_EQ(letterText(usual), usual);
}

TEST(PlainTextTest, LeavesNothingThatATerminalObeys) {
    // Each control character becomes one space, so \r\n gives two and the three before 2J give
    // three.
    EXPECT_EQ(gameserver::oneLine("a\x1B[2J\tb\r\nc\u007F\u0080\u009B2J\u009Fd", 100), "a [2J b  c   2J d");
    EXPECT_EQ(gameserver::oneLine("\u00A0é\u200D\u200C👩\u200D🏿", 100), "\u00A0é\u200D\u200C👩\u200D🏿");
}
