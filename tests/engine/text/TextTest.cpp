#include "engine/text/Text.h"

#include "engine/draw/Canvas.h"
#include "engine/value/Unicode.h"
#include "tests/support/EngineTest.h"

using namespace engine;

namespace {

class TextTest : public EngineTest {
protected:
    TextTest() { canvas->add<Canvas>(); }

    Ref<Text> make(std::string_view words, glm::vec2 size = {1000, 500}) {
        const Ref<SceneObject> object = SceneObject::make("text", canvas);
        object->transform().makeRect();
        object->transform().setSizeDelta(size);
        const Ref<Text> text = object->add<Text>();
        text->setText(words);
        return text;
    }

    float width(std::string_view words) { return make(words)->preferredWidth(); }

    // The characters as they stand on the screen, line by line from left to right.
    static std::string seen(const Text &text, std::string_view source) {
        TextLayout layout;
        TextStyle style;
        style.wrap = text.wrap();
        style.overflow = text.overflow();
        style.markup = text.markup();
        layout.shape(source, style);
        layout.place(style, text.object().transform().rect());
        std::string all;
        for (const TextLayout::Line &line : layout.lines()) {
            std::vector<std::size_t> order;
            for (std::size_t i = line.first; i < line.end; ++i)
                if (!layout.characters()[i].endsLine)
                    order.push_back(i);
            std::stable_sort(order.begin(), order.end(), [&](std::size_t a, std::size_t b) {
                return layout.characters()[a].x < layout.characters()[b].x;
            });
            all += all.empty() ? "" : "/";
            for (const std::size_t i : order) {
                const std::size_t start = layout.characters()[i].start;
                const std::size_t end =
                    i + 1 < layout.characters().size() ? layout.characters()[i + 1].start : layout.markup().text.size();
                std::u16string units = layout.markup().text.substr(start, end - start);
                std::erase_if(units, [](char16_t unit) { return unit == u'\u2068' || unit == u'\u2069'; });
                all += narrow(units);
            }
        }
        return all;
    }

    static std::string narrow(const std::u16string &text) {
        std::string utf8;
        for (const char16_t unit : text) {
            if (unit < 0x80) {
                utf8 += char(unit);
            } else if (unit < 0x800) {
                utf8 += char(0xC0 | unit >> 6);
                utf8 += char(0x80 | (unit & 63));
            } else {
                utf8 += char(0xE0 | unit >> 12);
                utf8 += char(0x80 | (unit >> 6 & 63));
                utf8 += char(0x80 | (unit & 63));
            }
        }
        return utf8;
    }

    Ref<SceneObject> canvas = SceneObject::make("canvas");
};

} // namespace

TEST_F(TextTest, LinesBreakWhereReadersExpect) {
    struct Case {
        const char *text;
        const char *widest; // the rectangle is as wide as this
        const char *lines;
    };
    const Case cases[] = {
        {"The quick brown fox", "The quick bro", "The quick /brown fox"},
        {"The quick red fox", "The quick", "The quick /red fox"}, // the space at the end needs no room
        {"one\ntwo\n", "one two", "one/two/"},
        {"a\r\nb", "a b", "a/b"},
        {"Sassafras", "Sassa", "Sassa/fras"}, // no other way
        {"well-known", "well-kn", "well-/known"},
        {"1,234 coins", "1,234 c", "1,234 /coins"},
        {"漢字。漢字", "漢字", "漢/字。/漢字"}, // a full stop begins no line
        {"", "a", ""},
    };
    for (const Case &each : cases) {
        const Ref<Text> text = make(each.text, {width(each.widest) + 0.5f, 500});
        EXPECT_EQ(seen(*text, each.text), each.lines) << each.text;
    }
    const Ref<Text> unwrapped = make("The quick brown fox", {50, 500});
    unwrapped->setWrap(false);
    EXPECT_EQ(seen(*unwrapped, "The quick brown fox"), "The quick brown fox");
}

TEST_F(TextTest, RightToLeftTextsAreOrdered) {
    const std::pair<const char *, const char *> cases[] = {
        {"אבג", "גבא"},
        {"abc אבג def", "abc גבא def"},
        {"אבג 123", "123 גבא"}, // numbers keep their order
        {"אבג abc", "abc גבא"},
    };
    for (const auto &[source, expected] : cases)
        EXPECT_EQ(seen(*make(source), source), expected) << source;
}

TEST_F(TextTest, ANameTurnsNoSentenceRound) {
    const std::pair<std::string, std::string> cases[] = {
        {"דוד", " has joined the club!"},
        {"علي", " has joined the club!"},
        {"דוד", " 3 times"},
        {"דוד🤠", ", hi"},
        {"Bo", " (3)"},
    };
    for (const auto &[name, rest] : cases) {
        const std::string sentence = unicode::isolated(name) + rest;
        EXPECT_TRUE(seen(*make(sentence), sentence).ends_with(rest)) << seen(*make(sentence), sentence);
        // The signs round the name are no characters, also where these stand wide apart.
        const Ref<Text> text = make(sentence), bare = make(name + rest);
        text->setCharacterSpacing(20);
        bare->setCharacterSpacing(20);
        EXPECT_EQ(text->characterCount(), bare->characterCount()) << sentence;
        EXPECT_FLOAT_EQ(text->preferredWidth(), bare->preferredWidth()) << sentence;
    }
    const std::string sentence = "Good day " + unicode::isolated("דוד");
    EXPECT_EQ(seen(*make(sentence, {width("Good day ד") + 0.5f, 500}), sentence), "Good day /דוד");
}

TEST_F(TextTest, CharactersAreWhatReadersPerceive) {
    const std::pair<const char *, std::size_t> cases[] = {
        {"", 0},
        {"abc", 3},
        {"a b", 3},
        {"<b>a</b>b", 2},
        {"e\u0301te\u0301", 3},
        {"👨‍👩‍👧", 1},
        {"🇩🇪🇫🇷", 2},
        {"👍🏽", 1},
        {"a\xFF\xC3", 3},
        {"\xF0\x9F", 1},
    };
    for (const auto &[source, count] : cases)
        EXPECT_EQ(make(source)->characterCount(), count) << source;
    const Ref<Text> text = make("a b");
    EXPECT_TRUE(text->isVisible(0));
    EXPECT_FALSE(text->isVisible(1));
    EXPECT_FALSE(text->isVisible(3));
}

TEST_F(TextTest, AsksForTheRoomThatItNeeds) {
    const Ref<Text> text = make("Deal the cards");
    const float wide = text->preferredWidth(), line = text->preferredHeight(wide);
    EXPECT_GT(wide, 100);
    EXPECT_FLOAT_EQ(text->preferredHeight(wide - 1), 2 * line);
    text->setMargins({10, 20, 30, 40});
    EXPECT_FLOAT_EQ(text->preferredWidth(), wide + 40);
    EXPECT_FLOAT_EQ(text->preferredHeight(wide + 40), line + 60);
    text->setMargins({});
    text->setSize(80);
    EXPECT_NEAR(text->preferredWidth(), 2 * wide, 1);
    text->setCharacterSpacing(50);
    EXPECT_NEAR(text->preferredWidth(), 2 * wide + 14 * 40, 1);
    text->setText("");
    EXPECT_EQ(text->preferredHeight(100), 0);
}

TEST_F(TextTest, StandsWhereItIsAligned) {
    const Ref<Text> text = make("Hi", {1000, 500});
    const glm::vec2 size(text->preferredWidth(), text->preferredHeight(1000));
    struct Case {
        TextAlignment alignment;
        float left;
        float bottom;
    };
    const Case cases[] = {
        {TextAlignment::TopLeft, -500, 250 - size.y},
        {TextAlignment::Center, -size.x / 2, -size.y / 2},
        {TextAlignment::BottomRight, 500 - size.x, -250},
        {TextAlignment::Justified, -500, -size.y / 2}, // the last line isn't stretched
    };
    for (const Case &each : cases) {
        text->setAlignment(each.alignment);
        const Rect place = text->characterPlace(0);
        EXPECT_NEAR(place.x, each.left, 0.1f) << int(each.alignment);
        EXPECT_NEAR(place.y, each.bottom, 0.1f) << int(each.alignment);
    }
    text->setText("a b");
    text->setAlignment(TextAlignment::Flush);
    EXPECT_NEAR(text->characterPlace(2).right(), 500, 0.1f);
}

TEST_F(TextTest, WhatDoesNotFitIsCutOrMadeSmaller) {
    const std::string words = "The sheriff deals the cards at sunset and nobody leaves the table";
    const Ref<Text> text = make(words, {400, 100});
    text->setOverflow(TextOverflow::Ellipsis);
    EXPECT_TRUE(text->isVisible(0));
    EXPECT_FALSE(text->isVisible(words.size() - 1));
    const Rect whole = text->object().transform().rect();
    text->mesh();
    for (const Mesh::Vertex &vertex : text->mesh().vertices)
        EXPECT_LT(vertex.position.x, whole.right() + 5);

    text->setOverflow(TextOverflow::Overflow);
    text->setAutoSize(true);
    text->setSmallestSize(5);
    EXPECT_TRUE(text->isVisible(words.size() - 1));
    EXPECT_GE(text->characterPlace(words.size() - 1).y, whole.y - 0.1f);
    EXPECT_LE(text->characterPlace(0).top(), whole.top() + 0.1f);
    // Never larger than the upper bound.
    text->setText("a");
    text->setLargestSize(20);
    const float height = text->characterPlace(0).height;
    EXPECT_LT(height, 30);
}

TEST_F(TextTest, LinksAreFoundOnTheScreen) {
    const Ref<Text> text = make("tap <link=\"c3|123\">here</link> now");
    text->object().transform().setAngle(90);
    text->object().transform().setScale(2);
    const auto linkAt = [&](std::size_t character) {
        return text->linkAt(text->characterOnScreen(character).centre());
    };
    EXPECT_EQ(linkAt(0), "");
    EXPECT_EQ(linkAt(4), "c3|123");
    EXPECT_EQ(linkAt(7), "c3|123");
    EXPECT_EQ(linkAt(9), "");
    EXPECT_EQ(text->linkAt({0, 0}), "");

    EXPECT_TRUE(text->takesTaps());
    text->setText("no <b>link</b>");
    EXPECT_FALSE(text->takesTaps());
}

TEST_F(TextTest, CharactersCanBeHiddenAndColoured) {
    const Ref<Text> text = make("ab <b>cd</b><sprite name=\"missing\">");
    EXPECT_EQ(text->mesh().vertices.size(), 16u);
    text->setShownCharacters(4);
    EXPECT_EQ(text->mesh().vertices.size(), 12u);
    text->setShownCharacters(Text::allCharacters);
    const Colour red = Colour::rgb(0xFF0000);
    text->setCharacterColours(1, {red, red, red, red});
    EXPECT_EQ(text->mesh().vertices[4].colour, 0xFF0000FFu);
    EXPECT_EQ(text->mesh().vertices[0].colour, 0xFFFFFFFFu);
    text->setText("abc");
    EXPECT_EQ(text->mesh().vertices[4].colour, 0xFFFFFFFFu);
}

TEST_F(TextTest, SizesWithASignCountFromTheTextsOwn) {
    EXPECT_EQ(width("<size=+4>Howdy"), width("<size=" + std::to_string(TextStyle().size + 4) + ">Howdy"));
    EXPECT_EQ(width("<size=-4>Howdy"), width("<size=" + std::to_string(TextStyle().size - 4) + ">Howdy"));
    EXPECT_EQ(width("<size=+4></size>Howdy"), width("Howdy"));
    EXPECT_EQ(width("<size=-9999>Howdy"), 0);
}

TEST_F(TextTest, APlusBeforeAHandwrittenNumberIsAsStrongAsTheNumber) {
    TextStyle style;
    style.font = Font::named("display");
    TextLayout layout;
    layout.shape("+1", style);
    EXPECT_EQ(layout.glyphsOf(0).front().face, &Font::named("body")->face(false));
    EXPECT_EQ(layout.glyphsOf(1).front().face, &style.font->face(false));
}

TEST_F(TextTest, ALetterAndItsMarksComeFromAFaceThatHasThemAll) {
    for (const char *font : {"display", "body"}) {
        TextStyle style;
        style.font = Font::named(font);
        TextLayout layout;
        layout.shape("e\u0301 a\u0361i q\u0323\u0302 Z\u0335\u0359 1\uFE0F\u20E3", style);
        for (std::size_t i = 0; i < layout.characters().size(); ++i)
            for (const TextLayout::Glyph &glyph : layout.glyphsOf(i))
                EXPECT_NE(glyph.id, 0u) << font << " " << i;
        EXPECT_EQ(layout.glyphsOf(0).front().face, &style.font->face(false)); // it has both in one
    }
}
