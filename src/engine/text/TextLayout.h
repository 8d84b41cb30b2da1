#pragma once

#include "engine/draw/Sprite.h"
#include "engine/text/Markup.h"
#include "engine/text/TextStyle.h"

#include <span>

namespace engine {

// A text as shaped glyphs in lines. Shaping depends on the text and its style alone; placing is cheap and done anew
// for each size of the rectangle. Lengths are in the text's units, y up.
class TextLayout {
public:
    struct Glyph {
        const FontFace *face = nullptr; // none for a sprite
        std::uint32_t id = 0;           // of a sprite: its place in the list
        float size = 0;
        glm::vec2 offset{0};
        float advance = 0;
    };
    // What a reader perceives as one: a letter with its accents, an emoji, a space, an inline sprite.
    struct Character {
        std::uint32_t start = 0; // its first 16-bit unit
        std::uint32_t firstGlyph = 0;
        std::uint32_t span = 0; // of the markup
        float advance = 0;
        float x = 0;                // its left edge, once placed
        std::uint8_t level = 0;     // odd runs from right to left
        std::uint8_t baseLevel = 0; // of its paragraph
        bool isSpace = false;
        bool endsLine = false; // a line break of the text's own
        bool mayBegin = false; // a new line
        bool isCut = false;    // by the overflow
    };
    struct Line {
        std::size_t first = 0;
        std::size_t end = 0;
        float width = 0; // without the spaces at its end
        float size = 0;  // the largest in it
        float baseline = 0;
        float left = 0;
        bool endsParagraph = false;
    };

    void shape(std::string_view text, const TextStyle &style);
    void place(const TextStyle &style, const Rect &area);
    // What the text takes, without margins, when no line may be wider than that.
    glm::vec2 measure(const TextStyle &style, float width);

    const Markup &markup() const { return _markup; }
    const std::vector<Character> &characters() const { return _characters; }
    const std::vector<Line> &lines() const { return _lines; }
    std::span<const Glyph> glyphsOf(std::size_t character) const;
    const Ref<Sprite> &sprite(const Glyph &glyph) const { return _sprites[glyph.id]; }
    // By how much everything was made smaller or larger than it was shaped, to fit.
    float scale() const { return _scale; }
    // The line that a character is in.
    const Line &lineOf(std::size_t character) const;
    // Stands for what was left out.
    struct Ellipsis {
        Glyph glyph;
        std::size_t after = 0; // the character whose colour it takes
        glm::vec2 place{0};
    };
    const std::vector<Ellipsis> &ellipses() const { return _ellipses; }
    // The size of a character's font, before the scale.
    float sizeAt(std::size_t character) const;

private:
    struct Run;

    void findCharacters();
    std::size_t endOf(std::size_t character) const; // in the text
    void findLevels();
    void shapeRuns(const TextStyle &style);
    Run runAt(std::size_t character, const TextStyle &style) const;
    void shapeRun(const Run &run, const TextStyle &style);
    Ref<Sprite> spriteAt(std::size_t character) const;
    void addSprite(std::size_t character, const Ref<Sprite> &sprite);
    void addSpacing(const TextStyle &style);
    void findBreaks();

    // Widths and lines before the scale. Says false when a word had to be broken.
    bool breakLines(const TextStyle &style, float width, std::vector<Line> &lines);
    Line lineOver(std::size_t first, std::size_t end, bool endsParagraph) const;
    glm::vec2 extent(const TextStyle &style, const std::vector<Line> &lines) const;
    void fitSize(const TextStyle &style, glm::vec2 room);
    void cutOverflow(const TextStyle &style, glm::vec2 room);
    void cutLine(Line &line, const TextStyle &style, float width);
    void placeBaselines(const TextStyle &style, const Rect &area);
    void placeLine(Line &line, const TextStyle &style, const Rect &area);
    void findOrder(const Line &line);

    Markup _markup;
    std::vector<Character> _characters;
    std::vector<Glyph> _glyphs;
    std::vector<Ref<Sprite>> _sprites;
    std::vector<Line> _lines;
    std::vector<Ellipsis> _ellipses;
    const FontFace *_face = nullptr; // the font's own, which gives the height of lines
    float _size = 0;                 // that it was shaped at
    float _widest = 0;               // without any wrapping
    float _scale = 1;
    char16_t _syllable = 0; // the first Japanese or Korean one, if any
    bool _knowsBreaks = false;
    bool _turns = false; // some of it runs from right to left

    // Kept for their memory: a counting text is set anew in each frame.
    std::vector<std::uint32_t> _starts;
    std::vector<std::int32_t> _order; // the line's characters from left to right
    std::vector<Line> _trial;
};

} // namespace engine
