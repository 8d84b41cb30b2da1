#include "engine/text/Markup.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

// Each part of the text behind what holds for it: "one {b}two {b #FF0000}three".
std::string told(const Markup &markup) {
    std::string all;
    for (std::size_t i = 0; i < markup.spans.size(); ++i) {
        const Markup::Span &span = markup.spans[i];
        const std::size_t end = i + 1 < markup.spans.size() ? markup.spans[i + 1].start : markup.text.size();
        std::string looks;
        const auto add = [&](const std::string &look) { looks += (looks.empty() ? "" : " ") + look; };
        if (span.bold)
            add("b");
        if (span.italic)
            add("i");
        if (span.underlined)
            add("u");
        if (span.colour) {
            char colour[16];
            std::snprintf(colour, sizeof colour, "#%02X%02X%02X%02X", int(span.colour->red * 255 + 0.5f),
                          int(span.colour->green * 255 + 0.5f), int(span.colour->blue * 255 + 0.5f),
                          int(span.colour->alpha * 255 + 0.5f));
            add(colour);
        }
        if (span.size.parts != 1 || span.size.units != 0)
            add(std::to_string(int(span.size.parts * 100 + 0.5f)) + "%+" + std::to_string(int(span.size.units)));
        if (span.link >= 0)
            add("link " + markup.names[std::size_t(span.link)]);
        if (span.sprite >= 0)
            add("sprite " + markup.names[std::size_t(span.sprite)]);
        if (end > span.start)
            all += (looks.empty() ? "" : "{" + looks + "}");
        for (std::size_t at = span.start; at < end; ++at)
            all += markup.text[at] == Markup::spriteMark ? '*' : char(markup.text[at]);
    }
    return all;
}

} // namespace

TEST(Markup, Tags) {
    const std::pair<const char *, const char *> cases[] = {
        {"Howdy", "Howdy"},
        {"", ""},
        {"a <b>bold</b> word", "a {b}bold word"},
        {"<b>a<i>b</i></b>c", "{b}a{b i}bc"},
        {"<b>a<i>b</b>c</i>d", "{b}a{b i}b{i}cd"}, // closed in the wrong order
        {"<u>to the end", "{u}to the end"},
        {"<color=#FF0000>red</color> <color=#00000000>hidden", "{#FF0000FF}red {#00000000}hidden"},
        {"<color=#FF0000>a<color=#0000FF>b</color>c", "{#FF0000FF}a{#0000FFFF}b{#FF0000FF}c"},
        {"<color=#F00>a<color=#0f08>b", "{#FF0000FF}a{#00FF0088}b"},
        {"<color=red>a<color=\"yellow\">b<color=gold>c", "{#FF0000FF}a{#FFFF00FF}b{#F2B134FF}c"},
        {"<size=30>a</size><size=150%>b</size>c", "{0%+30}a{150%+0}bc"},
        {"<link=\"c3|123\"><u>c3</u></link>!", "{u link c3|123}c3!"},
        {"<link=9>x</link>", "{link 9}x"},
        {"a<sprite name=\"logo\">b", "a{sprite logo}*b"},
        {"one<br>two", "one\ntwo"},
        // What is no tag is text.
        {"a < b > c <3", "a < b > c <3"},
        {"<wink> </wink> <color=reddish> <size=big> <>", "<wink> </wink> <color=reddish> <size=big> <>"},
        {"<b", "<b"},
        {"</b>over", "over"},
    };
    for (const auto &[source, expected] : cases) {
        Markup markup;
        markup.read(source, true, false);
        EXPECT_EQ(told(markup), expected) << source;
    }
}

TEST(Markup, WhatPlayersWriteIsShownLiterally) {
    Markup markup;
    markup.read("<b>hi</b>\\n", false, false);
    EXPECT_EQ(told(markup), "<b>hi</b>\\n");
    markup.read("<b>" + Markup::literal("<i>hi</i> <<3") + "</b>", true, false);
    EXPECT_EQ(told(markup), "{b}<i>hi</i> <<3");
}

TEST(Markup, Escapes) {
    Markup markup;
    markup.read("a\\nb\\tc\\\\n \\x \\", true, true);
    EXPECT_EQ(told(markup), "a\nb\tc\\n \\x \\");
}
