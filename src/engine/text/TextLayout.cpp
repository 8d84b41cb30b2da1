// How a text becomes characters and glyphs; TextLayoutLines.cpp puts them into lines.
#include "engine/text/TextLayout.h"

#include "engine/object/Resources.h"
#include "engine/text/FontFace.h"
#include "engine/text/TextSprites.h"

#include <hb.h>
#include <unicode/ubidi.h>
#include <unicode/ubrk.h>
#include <unicode/uchar.h>
#include <unicode/utf16.h>

namespace engine {

namespace {

constexpr char16_t pictureSign = 0xFE0F; // asks for a character's colour picture
constexpr float spriteHeight = 1.15f;    // of inline sprites, in parts of the font size
constexpr float spriteDepth = 0.22f;     // of that, below the base line

// Each of these breaks fits in one 16-bit unit, so the first unit of a character is enough to
// tell. That holds for "\r\n" as well, which counts as one character.
bool isLineBreak(char16_t unit) {
    return unit == '\n' || unit == '\r' || unit == '\v' || unit == '\f' || unit == 0x85 || unit == 0x2028 ||
           unit == 0x2029;
}

// The invisible signs round a text of another direction (see `unicode::isolated`). They belong to the character before.
bool isIsolate(char16_t unit) {
    return unit >= 0x2066 && unit <= 0x2069;
}

char32_t codePointAt(std::u16string_view text, std::size_t at) {
    // Reads the whole surrogate pair, even when the index points at its second half. The index
    // must lie inside the text.
    UChar32 character;
    U16_GET(text.data(), 0, at, text.size(), character);
    return char32_t(character);
}

hb_script_t scriptOf(char32_t character) {
    return hb_unicode_script(hb_unicode_funcs_get_default(), hb_codepoint_t(character));
}

// Chinese characters look different in each country. The syllables around them tell which face is right.
bool isSyllable(char16_t unit) {
    return (unit >= 0x3040 && unit < 0x3100) || (unit >= 0xAC00 && unit < 0xD7B0);
}

// Digits, spaces and signs belong to whatever script they stand in.
bool isShared(hb_script_t script) {
    return script == HB_SCRIPT_COMMON || script == HB_SCRIPT_INHERITED || script == HB_SCRIPT_UNKNOWN;
}

// Whether a face has a letter and all marks behind it, each alone or in one glyph with the letter.
bool hasAll(const FontFace &face, std::u16string_view units) {
    hb_codepoint_t letter = codePointAt(units, 0);
    if (!face.glyph(letter))
        return false;
    for (std::size_t at = U16_LENGTH(letter); at < units.size();) {
        const char32_t mark = codePointAt(units, at);
        at += U16_LENGTH(mark);
        hb_codepoint_t both = 0;
        // The composed letter becomes the base for the next mark. With "e" and U+0301 the face
        // passes if it has a glyph for U+00E9, even without one for the accent alone. Signs that
        // draw nothing, such as joiners, need no glyph.
        if (hb_unicode_compose(hb_unicode_funcs_get_default(), letter, mark, &both) && face.glyph(both))
            letter = both;
        else if (!face.glyph(mark) && !u_hasBinaryProperty(UChar32(mark), UCHAR_DEFAULT_IGNORABLE_CODE_POINT))
            return false;
    }
    return true;
}

// Marks find their place only on a letter of the same face: the letter goes to a face that has them.
const FontFace &faceWithMarks(std::u16string_view units, const FontFace &ofLetter, const Font &font, bool bold) {
    if (isLineBreak(units[0]) || hasAll(ofLetter, units))
        return ofLetter;
    // Looks for a face by way of each mark, but takes it only if it has the letter too. The first
    // that has them all wins.
    for (std::size_t at = 1; at < units.size(); ++at)
        if (const FontFace &face = font.faceFor(codePointAt(units, at), bold, false); hasAll(face, units))
            return face;
    // No face has everything. The letter keeps its own, and `shapeRun` drops the marks that come
    // out as missing glyphs.
    return ofLetter;
}

// Where each character as a reader perceives it begins.
void findStarts(const std::u16string &text, std::vector<std::uint32_t> &starts) {
    starts.clear();
    // Below the combining marks every unit is a character of its own, except that a line may end with two.
    if (std::all_of(text.begin(), text.end(), [](char16_t unit) { return unit < 0x300 && unit != '\r'; })) {
        // Here the characters and the units have the same numbers, so the break iterator isn't
        // needed. "\r" is kept out of this path because "\r\n" must stay one character.
        for (std::uint32_t at = 0; at < text.size(); ++at)
            starts.push_back(at);
        return;
    }
    UErrorCode error = U_ZERO_ERROR;
    // Opened once and then given each new text. All layouts share it, as they do the bidi object
    // and the shaping buffer below, so two texts must not be shaped at the same time.
    static UBreakIterator *const breaks = ubrk_open(UBRK_CHARACTER, "", nullptr, 0, &error);
    error = U_ZERO_ERROR;
    // The iterator refers to the text without copying it, so the string must stay unchanged until
    // the loop ends.
    ubrk_setText(breaks, text.data(), std::int32_t(text.size()), &error);
    // The iterator also reports the end of the text, which begins no character. A start that falls
    // on an isolate is left out, so that unit falls to the character before.
    for (std::int32_t at = ubrk_first(breaks); at != UBRK_DONE && at < std::int32_t(text.size());
         at = ubrk_next(breaks))
        if (!isIsolate(text[std::size_t(at)]))
            starts.push_back(std::uint32_t(at));
}

} // namespace

// Characters that are shaped together: of one face, size, script and direction.
struct TextLayout::Run {
    // `first` and `end` count characters, not units, and `end` is one past the last.
    std::size_t first;
    std::size_t end;
    const FontFace *face;
    hb_script_t script;
    float size;
    std::uint8_t level;
};

// --- Shaping ---

void TextLayout::shape(std::string_view text, const TextStyle &style) {
    // The order matters: the markup gives the text without tags, characters index into it, runs
    // are split by the levels, and spacing is added to advances that shaping has set. The known
    // line breaks belonged to the old text and are forgotten.
    _markup.read(text, style.markup, style.escapes);
    _glyphs.clear();
    _sprites.clear();
    _lines.clear();
    _knowsBreaks = false;
    _size = style.size;
    _face = &style.typeface().face(false);
    findCharacters();
    findLevels();
    shapeRuns(style);
    addSpacing(style);
}

void TextLayout::findCharacters() {
    const std::u16string &text = _markup.text;
    findStarts(text, _starts);
    _characters.clear();
    // The first syllable decides for the whole text, so Chinese characters that stand before it
    // get the matching face as well.
    const auto syllable = std::find_if(text.begin(), text.end(), isSyllable);
    _syllable = syllable == text.end() ? char16_t(0) : *syllable;
    std::uint32_t span = 0;
    for (const std::uint32_t start : _starts) {
        // Both lists run forward, so one pass is enough. Of several spans that start at the same
        // place the last one counts: with starts 0, 3 and 3, the character at 3 gets span 2.
        while (span + 1 < _markup.spans.size() && _markup.spans[span + 1].start <= start)
            ++span;
        Character &character = _characters.emplace_back();
        character.start = start;
        character.span = span;
        character.endsLine = isLineBreak(text[start]);
        character.isSpace = character.endsLine || u_isWhitespace(text[start]);
    }
}

void TextLayout::findLevels() {
    const std::u16string &text = _markup.text;
    // No script below Hebrew runs from right to left.
    _turns = std::any_of(text.begin(), text.end(), [](char16_t unit) { return unit >= 0x590; });
    // The characters keep level 0, which is left to right, and the bidi algorithm is spared.
    if (!_turns)
        return;
    static UBiDi *const directions = ubidi_open();
    UErrorCode error = U_ZERO_ERROR;
    // Each paragraph takes its direction from its first strong letter, and left to right if it has
    // none.
    ubidi_setPara(directions, text.data(), std::int32_t(text.size()), UBIDI_DEFAULT_LTR, nullptr, &error);
    const UBiDiLevel *const levels = ubidi_getLevels(directions, &error);
    // The test above was only a rough one, which Chinese text passes too. From here on the flag is
    // set by the levels themselves; after a failure everything stays left to right.
    _turns = false;
    if (U_FAILURE(error))
        return;
    std::int32_t paragraph = 0, limit = 0;
    UBiDiLevel base = 0;
    for (Character &character : _characters) {
        // `limit` is one past the paragraph's end, and 0 at first so that the first character
        // fetches paragraph 0. One step is enough, since each paragraph before the last ends with
        // a break that is itself a character. In "ab\n" and a Hebrew word, the character at 3
        // reaches limit 3 and gets base level 1.
        if (std::int32_t(character.start) >= limit)
            ubidi_getParagraphByIndex(directions, paragraph++, nullptr, &limit, &base, &error);
        character.level = levels[character.start];
        character.baseLevel = base;
        _turns |= character.level != 0;
    }
}

void TextLayout::shapeRuns(const TextStyle &style) {
    for (std::size_t at = 0; at < _characters.size();) {
        // A sprite stands outside the runs as a single glyph. A run holds at least one character,
        // so the loop moves on either way.
        if (const Ref<Sprite> sprite = spriteAt(at)) {
            addSprite(at++, sprite);
            continue;
        }
        const Run run = runAt(at, style);
        shapeRun(run, style);
        at = run.end;
    }
}

std::size_t TextLayout::endOf(std::size_t character) const {
    const std::u16string &text = _markup.text;
    std::size_t end = character + 1 < _characters.size() ? _characters[character + 1].start : text.size();
    // Stops at the latest at the character's first unit, because `findStarts` lets no character
    // begin with an isolate.
    while (isIsolate(text[end - 1]))
        --end;
    return end;
}

float TextLayout::sizeAt(std::size_t character) const {
    // An index past the last character takes the last span, which gives a size even to an empty
    // text. There must be at least one span.
    const std::size_t span = character < _characters.size() ? _characters[character].span : _markup.spans.size() - 1;
    const Markup::Span &style = _markup.spans[span];
    // With parts 0.5, units 4 and a text size of 20 this gives 14. Negative results become 0.
    return std::max(style.size.parts * _size + style.size.units, 0.0f);
}

TextLayout::Run TextLayout::runAt(std::size_t first, const TextStyle &style) const {
    const std::u16string_view text = _markup.text;
    const Font &font = style.typeface();
    const auto faceOf = [&](std::size_t at) {
        const std::size_t start = _characters[at].start;
        const std::u16string_view units = text.substr(start, endOf(at) - start);
        const bool asPicture = units.find(pictureSign) != std::u16string_view::npos;
        const bool bold = _markup.spans[_characters[at].span].bold;
        const char32_t character = codePointAt(text, start);
        // The face that serves the syllable is preferred, but only if it has this character;
        // otherwise the usual choice follows.
        if (_syllable && scriptOf(character) == HB_SCRIPT_HAN)
            if (const FontFace &face = font.faceFor(_syllable, bold, false); face.glyph(character))
                return &face;
        const FontFace &face = font.faceFor(character, bold, asPicture);
        return units.size() == 1 || face.hasColour() ? &face : &faceWithMarks(units, face, font, bold);
    };
    // These stand alone because `shapeRun` handles them by the run's first character, without the
    // shaper.
    const auto isOwn = [&](std::size_t at) {
        const char16_t unit = text[_characters[at].start];
        return _characters[at].endsLine || unit == '\t' || unit == Markup::spriteMark;
    };

    Run run{first,         first + 1,
            faceOf(first), scriptOf(codePointAt(text, _characters[first].start)),
            sizeAt(first), _characters[first].level};
    if (isOwn(first))
        return run;
    for (; run.end < _characters.size(); ++run.end) {
        const Character &next = _characters[run.end];
        const hb_script_t script = scriptOf(codePointAt(text, next.start));
        // Shared signs join either side. In "3 км" the digit and the space open the run, which
        // turns Cyrillic at the "к"; a Latin letter after that would end it.
        if (next.level != run.level || isOwn(run.end) ||
            (script != run.script && !isShared(script) && !isShared(run.script)))
            break;
        // A new span of the same size doesn't end the run by itself. A change to bold shows in the
        // face, which is compared next.
        if (next.span != _characters[run.end - 1].span && sizeAt(run.end) != run.size)
            break;
        if (faceOf(run.end) != run.face || spriteAt(run.end))
            break;
        if (isShared(run.script))
            run.script = script;
    }
    return run;
}

void TextLayout::shapeRun(const Run &run, const TextStyle &style) {
    const std::u16string &text = _markup.text;
    const float unit = run.face->unit() * run.size;
    Character &only = _characters[run.first];
    only.firstGlyph = std::uint32_t(_glyphs.size());
    // With no glyph added, the next character's first glyph is the same number, so `glyphsOf`
    // gives an empty span.
    if (only.endsLine || text[only.start] == Markup::spriteMark) // whose sprite is missing
        return;
    if (text[only.start] == '\t') {
        only.advance = run.size * 2;
        return;
    }

    static hb_buffer_t *const buffer = hb_buffer_create();
    hb_buffer_clear_contents(buffer);
    // The shaper gets the whole text and the part to shape. It thus sees the neighbours, which
    // decide how Arabic letters join, and its clusters count units from the start of the text,
    // just like `Character::start`.
    hb_buffer_add_utf16(buffer, reinterpret_cast<const std::uint16_t *>(text.data()), int(text.size()), only.start,
                        int(endOf(run.end - 1) - only.start));
    const bool isReversed = run.level % 2;
    hb_buffer_set_direction(buffer, isReversed ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
    hb_buffer_set_script(buffer, run.script);
    hb_buffer_set_language(buffer, hb_language_get_default());
    // Without ligatures every letter has a place of its own: for the caret, and for texts that appear letter by letter.
    const hb_feature_t features[] = {{HB_TAG('l', 'i', 'g', 'a'), 0, 0, unsigned(-1)},
                                     {HB_TAG('c', 'l', 'i', 'g'), 0, 0, unsigned(-1)},
                                     {HB_TAG('k', 'e', 'r', 'n'), 0, 0, unsigned(-1)}};
    // The feature that turns kerning off is last in the list, so passing two of the three leaves
    // kerning on.
    hb_shape(run.face->shaper(), buffer, features, style.kerning ? 2 : 3);
    // Right-to-left glyphs come out from left to right. Turning the clusters round restores
    // reading order, which the loop below needs to hand them to the characters.
    if (isReversed)
        hb_buffer_reverse_clusters(buffer);

    unsigned count = 0;
    const hb_glyph_info_t *const infos = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t *const places = hb_buffer_get_glyph_positions(buffer, &count);
    std::size_t character = run.first;
    for (unsigned i = 0; i < count; ++i) {
        // A glyph goes to the last character that starts at or before its cluster. With starts 5,
        // 6, 7 and clusters 5, 7, the character at 6 is passed over and gets an empty span.
        while (character + 1 < run.end && _characters[character + 1].start <= infos[i].cluster)
            _characters[++character].firstGlyph = std::uint32_t(_glyphs.size());
        // Glyph 0 is the font's sign for a missing one. As the first glyph of a character it
        // stays, so that the reader sees something is there.
        if (infos[i].codepoint == 0 && _glyphs.size() > _characters[character].firstGlyph)
            continue; // a mark that no face has for this letter: better none than a box
        const float advance = float(places[i].x_advance) * unit;
        _glyphs.push_back({run.face, infos[i].codepoint, run.size,
                           glm::vec2(places[i].x_offset, places[i].y_offset) * unit, advance});
        _characters[character].advance += advance;
    }
    // Characters behind the last glyph point to the end of the list. Left at 0 they would break
    // the rising order that `glyphsOf` relies on.
    while (++character < run.end)
        _characters[character].firstGlyph = std::uint32_t(_glyphs.size());
}

Ref<Sprite> TextLayout::spriteAt(std::size_t at) const {
    const std::size_t start = _characters[at].start;
    const char16_t first = _markup.text[start];
    if (first == Markup::spriteMark) {
        const int name = _markup.spans[_characters[at].span].sprite;
        // Without a sprite the mark goes on to `shapeRun`, which gives it neither glyph nor width.
        return name < 0 ? nullptr : TextSprites::named(_markup.names[std::size_t(name)]);
    }
    if (first < 0x2000)
        return nullptr;
    // Families, flags and the like are more than their first sign.
    const char32_t emoji = codePointAt(_markup.text, start);
    const std::size_t end = endOf(at);
    const std::size_t rest = start + std::size_t(U16_LENGTH(emoji));
    // An emoji of two units that starts at 4 has its rest at 6. It is alone if the character ends
    // there, or at 7 with the picture sign at 6. Anything longer is left to the fonts.
    const bool isAlone = rest == end || (rest + 1 == end && _markup.text[rest] == pictureSign);
    return isAlone ? TextSprites::emoji(emoji) : nullptr;
}

void TextLayout::addSprite(std::size_t at, const Ref<Sprite> &sprite) {
    Character &character = _characters[at];
    const float size = sizeAt(at);
    character.firstGlyph = std::uint32_t(_glyphs.size());
    // Keeps the sprite's proportions: at size 20 a sprite of 64 by 32 is 23 high and 46 wide. The
    // lower bound of 1 avoids a division by zero.
    character.advance = size * spriteHeight * sprite->size.x / std::max(sprite->size.y, 1.0f);
    // The id is the place the sprite is about to take, so the sprite must be added after the
    // glyph.
    _glyphs.push_back({nullptr,
                       std::uint32_t(_sprites.size()),
                       size * spriteHeight,
                       {0, -size * spriteHeight * spriteDepth},
                       character.advance});
    _sprites.push_back(sprite);
}

void TextLayout::addSpacing(const TextStyle &style) {
    float width = 0;
    _widest = 0;
    for (std::size_t i = 0; i < _characters.size(); ++i) {
        Character &character = _characters[i];
        // At size 20, with character spacing 10 and word spacing 20, a letter grows by 2 and a
        // space by 6.
        if (style.characterSpacing != 0 || (style.wordSpacing != 0 && character.isSpace))
            character.advance +=
                (style.characterSpacing + (character.isSpace ? style.wordSpacing : 0)) / 100 * sizeAt(i);
        // Starts anew at each break of the text's own, so `_widest` is the longest line without
        // wrapping, with the spaces at its end counted.
        width = character.endsLine ? 0 : width + character.advance;
        _widest = std::max(_widest, width);
    }
}

std::span<const TextLayout::Glyph> TextLayout::glyphsOf(std::size_t character) const {
    // A character's glyphs reach up to the first glyph of the next, or to the end of the list for
    // the last character. The index must be that of an existing character.
    const std::size_t first = _characters[character].firstGlyph;
    const std::size_t end = character + 1 < _characters.size() ? _characters[character + 1].firstGlyph : _glyphs.size();
    return {_glyphs.data() + first, end - first};
}

} // namespace engine
