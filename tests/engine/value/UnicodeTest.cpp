/*
 * Checks cutting, case, cleaning and comparing of UTF-8 text, where lengths count UTF-16 units and
 * cuts keep whole characters.
 */
#include "engine/value/Unicode.h"

using namespace engine;

TEST(Unicode, cutsBetweenCharacters) {
    const std::string_view family = "👩‍👧"; // two people and a joiner: five units
    const std::string text = "Zoé " + std::string(family) + "!";
    EXPECT_EQ(unicode::length(text), 10u);
    EXPECT_EQ(unicode::cut(text, 10), text);
    EXPECT_EQ(unicode::cut(text, 9), text.substr(0, text.size() - 1));
    // The family fills units 5 to 9, so a limit of 8 falls inside it and the cut goes back to the
    // 4 units before it.
    EXPECT_EQ(unicode::cut(text, 8), "Zoé ");
    EXPECT_EQ(unicode::cut(text, 0), "");
    EXPECT_EQ(unicode::cut("e\u0301e", 1), ""); // the accent belongs to the letter
    EXPECT_EQ(unicode::characters(text), (std::vector<std::string_view>{"Z", "o", "é", " ", family, "!"}));
    EXPECT_TRUE(unicode::characters("").empty());
    EXPECT_EQ(unicode::cut("Howdy!", 3), "How");
    EXPECT_EQ(unicode::characters("a\r\nb"), (std::vector<std::string_view>{"a", "\r\n", "b"}));
}

TEST(Unicode, knowsLettersBeyondAscii) {
    EXPECT_EQ(unicode::upper("größe, ёж"), "GRÖSSE, ЁЖ");
    EXPECT_EQ(unicode::lower("ÄRGER ЁЖ"), "ärger ёж");
    EXPECT_EQ(unicode::upperFirst("élan vital"), "Élan vital");
    EXPECT_EQ(unicode::upperFirst(""), "");
    EXPECT_EQ(unicode::fold("STRASSE"), unicode::fold("Straße"));
    // FF can't occur in UTF-8, and E2 82 is a euro sign without its last byte; both go, while the
    // whole sign stays.
    EXPECT_EQ(unicode::clean("a\xFF\xE2\x82 b€"), "a b€");
}

TEST(Unicode, sortsAsReadersExpect) {
    EXPECT_LT(unicode::compare("apple", "Banana", "en"), 0);
    EXPECT_LT(unicode::compare("Öl", "Zebra", "de"), 0);
    // Swedish puts Ö after Z, German beside O.
    EXPECT_GT(unicode::compare("Öl", "Zebra", "sv"), 0);
    EXPECT_EQ(unicode::compare("a", "a", "no such language"), 0);
}
