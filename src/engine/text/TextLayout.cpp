#include "engine/text/TextLayout.h"

#include "engine/object/Resources.h"
#include "engine/text/FontFace.h"
#include "engine/text/TextSprites.h"

#include <hb.h>
#include <limits>
#include <unicode/ubidi.h>
#include <unicode/ubrk.h>
#include <unicode/uchar.h>
#include <unicode/utf16.h>

namespace engine {

namespace {

constexpr float unlimited = std::numeric_limits<float>::infinity();
constexpr float tolerance = 0.01f;
constexpr char16_t pictureSign = 0xFE0F; // asks for a character's colour picture
constexpr float spriteHeight = 1.15f;    // of inline sprites, in parts of the font size
constexpr float spriteDepth = 0.22f;     // of that, below the base line

bool isLineBreak(char16_t unit) {
    return unit == '\n' || unit == '\r' || unit == '\v' || unit == '\f' || unit == 0x85 || unit == 0x2028 ||
           unit == 0x2029;
}

char32_t codePointAt(std::u16string_view text, std::size_t at) {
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
    for (std::size_t at = 1; at < units.size(); ++at)
        if (const FontFace &face = font.faceFor(codePointAt(units, at), bold, false); hasAll(face, units))
            return face;
    return ofLetter;
}

// Where each character as a reader perceives it begins.
void findStarts(const std::u16string &text, std::vector<std::uint32_t> &starts) {
    starts.clear();
    // Below the combining marks every unit is a character of its own, except that a line may end with two.
    if (std::all_of(text.begin(), text.end(), [](char16_t unit) { return unit < 0x300 && unit != '\r'; })) {
        for (std::uint32_t at = 0; at < text.size(); ++at)
            starts.push_back(at);
        return;
    }
    UErrorCode error = U_ZERO_ERROR;
    static UBreakIterator *const breaks = ubrk_open(UBRK_CHARACTER, "", nullptr, 0, &error);
    error = U_ZERO_ERROR;
    ubrk_setText(breaks, text.data(), std::int32_t(text.size()), &error);
    for (std::int32_t at = ubrk_first(breaks); at != UBRK_DONE && at < std::int32_t(text.size());
         at = ubrk_next(breaks))
        starts.push_back(std::uint32_t(at));
}

int column(TextAlignment alignment) {
    return int(alignment) % 6;
}
int row(TextAlignment alignment) {
    return int(alignment) / 6;
}
bool isJustified(TextAlignment alignment) {
    return column(alignment) == 3 || column(alignment) == 4;
}

} // namespace

// Characters that are shaped together: of one face, size, script and direction.
struct TextLayout::Run {
    std::size_t first;
    std::size_t end;
    const FontFace *face;
    hb_script_t script;
    float size;
    std::uint8_t level;
};

// --- Shaping ---

void TextLayout::shape(std::string_view text, const TextStyle &style) {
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
    const auto syllable = std::find_if(text.begin(), text.end(), isSyllable);
    _syllable = syllable == text.end() ? char16_t(0) : *syllable;
    std::uint32_t span = 0;
    for (const std::uint32_t start : _starts) {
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
    if (!_turns)
        return;
    static UBiDi *const directions = ubidi_open();
    UErrorCode error = U_ZERO_ERROR;
    ubidi_setPara(directions, text.data(), std::int32_t(text.size()), UBIDI_DEFAULT_LTR, nullptr, &error);
    const UBiDiLevel *const levels = ubidi_getLevels(directions, &error);
    _turns = false;
    if (U_FAILURE(error))
        return;
    std::int32_t paragraph = 0, limit = 0;
    UBiDiLevel base = 0;
    for (Character &character : _characters) {
        if (std::int32_t(character.start) >= limit)
            ubidi_getParagraphByIndex(directions, paragraph++, nullptr, &limit, &base, &error);
        character.level = levels[character.start];
        character.baseLevel = base;
        _turns |= character.level != 0;
    }
}

void TextLayout::shapeRuns(const TextStyle &style) {
    for (std::size_t at = 0; at < _characters.size();) {
        if (const Ref<Sprite> sprite = spriteAt(at)) {
            addSprite(at++, sprite);
            continue;
        }
        const Run run = runAt(at, style);
        shapeRun(run, style);
        at = run.end;
    }
}

float TextLayout::sizeAt(std::size_t character) const {
    const std::size_t span = character < _characters.size() ? _characters[character].span : _markup.spans.size() - 1;
    const Markup::Span &style = _markup.spans[span];
    return std::max(style.size.parts * _size + style.size.units, 0.0f);
}

TextLayout::Run TextLayout::runAt(std::size_t first, const TextStyle &style) const {
    const std::u16string_view text = _markup.text;
    const Font &font = style.typeface();
    const auto endOf = [&](std::size_t at) {
        return at + 1 < _characters.size() ? _characters[at + 1].start : text.size();
    };
    const auto faceOf = [&](std::size_t at) {
        const std::size_t start = _characters[at].start;
        const std::u16string_view units = text.substr(start, endOf(at) - start);
        const bool asPicture = units.find(pictureSign) != std::u16string_view::npos;
        const bool bold = _markup.spans[_characters[at].span].bold;
        const char32_t character = codePointAt(text, start);
        if (_syllable && scriptOf(character) == HB_SCRIPT_HAN)
            if (const FontFace &face = font.faceFor(_syllable, bold, false); face.glyph(character))
                return &face;
        const FontFace &face = font.faceFor(character, bold, asPicture);
        return units.size() == 1 || face.hasColour() ? &face : &faceWithMarks(units, face, font, bold);
    };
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
        if (next.level != run.level || isOwn(run.end) ||
            (script != run.script && !isShared(script) && !isShared(run.script)))
            break;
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
    if (only.endsLine || text[only.start] == Markup::spriteMark) // whose sprite is missing
        return;
    if (text[only.start] == '\t') {
        only.advance = run.size * 2;
        return;
    }

    static hb_buffer_t *const buffer = hb_buffer_create();
    hb_buffer_clear_contents(buffer);
    const std::size_t end = run.end < _characters.size() ? _characters[run.end].start : text.size();
    hb_buffer_add_utf16(buffer, reinterpret_cast<const std::uint16_t *>(text.data()), int(text.size()), only.start,
                        int(end - only.start));
    const bool isReversed = run.level % 2;
    hb_buffer_set_direction(buffer, isReversed ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
    hb_buffer_set_script(buffer, run.script);
    hb_buffer_set_language(buffer, hb_language_get_default());
    // Without ligatures every letter has a place of its own: for the caret, and for texts that appear letter by letter.
    const hb_feature_t features[] = {{HB_TAG('l', 'i', 'g', 'a'), 0, 0, unsigned(-1)},
                                     {HB_TAG('c', 'l', 'i', 'g'), 0, 0, unsigned(-1)},
                                     {HB_TAG('k', 'e', 'r', 'n'), 0, 0, unsigned(-1)}};
    hb_shape(run.face->shaper(), buffer, features, style.kerning ? 2 : 3);
    if (isReversed)
        hb_buffer_reverse_clusters(buffer);

    unsigned count = 0;
    const hb_glyph_info_t *const infos = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t *const places = hb_buffer_get_glyph_positions(buffer, &count);
    std::size_t character = run.first;
    for (unsigned i = 0; i < count; ++i) {
        while (character + 1 < run.end && _characters[character + 1].start <= infos[i].cluster)
            _characters[++character].firstGlyph = std::uint32_t(_glyphs.size());
        if (infos[i].codepoint == 0 && _glyphs.size() > _characters[character].firstGlyph)
            continue; // a mark that no face has for this letter: better none than a box
        const float advance = float(places[i].x_advance) * unit;
        _glyphs.push_back({run.face, infos[i].codepoint, run.size,
                           glm::vec2(places[i].x_offset, places[i].y_offset) * unit, advance});
        _characters[character].advance += advance;
    }
    while (++character < run.end)
        _characters[character].firstGlyph = std::uint32_t(_glyphs.size());
}

Ref<Sprite> TextLayout::spriteAt(std::size_t at) const {
    const std::size_t start = _characters[at].start;
    const char16_t first = _markup.text[start];
    if (first == Markup::spriteMark) {
        const int name = _markup.spans[_characters[at].span].sprite;
        return name < 0 ? nullptr : TextSprites::named(_markup.names[std::size_t(name)]);
    }
    if (first < 0x2000)
        return nullptr;
    // Families, flags and the like are more than their first sign.
    const char32_t emoji = codePointAt(_markup.text, start);
    const std::size_t end = at + 1 < _characters.size() ? _characters[at + 1].start : _markup.text.size();
    const std::size_t rest = start + std::size_t(U16_LENGTH(emoji));
    const bool isAlone = rest == end || (rest + 1 == end && _markup.text[rest] == pictureSign);
    return isAlone ? TextSprites::emoji(emoji) : nullptr;
}

void TextLayout::addSprite(std::size_t at, const Ref<Sprite> &sprite) {
    Character &character = _characters[at];
    const float size = sizeAt(at);
    character.firstGlyph = std::uint32_t(_glyphs.size());
    character.advance = size * spriteHeight * sprite->size.x / std::max(sprite->size.y, 1.0f);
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
        if (style.characterSpacing != 0 || (style.wordSpacing != 0 && character.isSpace))
            character.advance +=
                (style.characterSpacing + (character.isSpace ? style.wordSpacing : 0)) / 100 * sizeAt(i);
        width = character.endsLine ? 0 : width + character.advance;
        _widest = std::max(_widest, width);
    }
}

std::span<const TextLayout::Glyph> TextLayout::glyphsOf(std::size_t character) const {
    const std::size_t first = _characters[character].firstGlyph;
    const std::size_t end = character + 1 < _characters.size() ? _characters[character + 1].firstGlyph : _glyphs.size();
    return {_glyphs.data() + first, end - first};
}

// --- Lines ---

void TextLayout::findBreaks() {
    _knowsBreaks = true;
    UErrorCode error = U_ZERO_ERROR;
    static UBreakIterator *const iterator = ubrk_open(UBRK_LINE, "", nullptr, 0, &error);
    error = U_ZERO_ERROR;
    ubrk_setText(iterator, _markup.text.data(), std::int32_t(_markup.text.size()), &error);
    auto character = _characters.begin();
    for (std::int32_t at = ubrk_first(iterator); at != UBRK_DONE; at = ubrk_next(iterator)) {
        while (character != _characters.end() && std::int32_t(character->start) < at)
            ++character;
        if (character != _characters.end())
            character->mayBegin |= std::int32_t(character->start) == at;
    }
}

bool TextLayout::breakLines(const TextStyle &style, float width, std::vector<Line> &lines) {
    if (!style.wrap || _widest <= width + tolerance)
        width = unlimited;
    else if (!_knowsBreaks)
        findBreaks();
    lines.clear();
    bool keptWords = true;
    std::size_t first = 0, mayBegin = 0;
    float used = 0, usedBefore = 0; // of this line, and up to where a new one may begin
    for (std::size_t i = 0; i < _characters.size(); ++i) {
        const Character &character = _characters[i];
        if (character.endsLine) {
            lines.push_back(lineOver(first, i + 1, true));
            first = mayBegin = i + 1;
            used = 0;
            continue;
        }
        if (character.mayBegin) {
            mayBegin = i;
            usedBefore = used;
        }
        while (!character.isSpace && i > first && used + character.advance > width + tolerance) {
            const bool breaksWord = mayBegin == first;
            keptWords &= !breaksWord;
            const std::size_t end = breaksWord ? i : mayBegin;
            lines.push_back(lineOver(first, end, false));
            used = breaksWord ? 0 : used - usedBefore;
            first = mayBegin = end;
        }
        used += character.advance;
    }
    lines.push_back(lineOver(first, _characters.size(), true));
    return keptWords;
}

TextLayout::Line TextLayout::lineOver(std::size_t first, std::size_t end, bool endsParagraph) const {
    Line line;
    line.first = first;
    line.end = end;
    line.size = first == end ? sizeAt(first) : 0;
    line.endsParagraph = endsParagraph;
    float width = 0;
    for (std::size_t i = first; i < end; ++i) {
        width += _characters[i].advance;
        if (!_characters[i].isSpace)
            line.width = width;
        line.size = std::max(line.size, sizeAt(i));
    }
    return line;
}

static float spacingBelow(const TextLayout::Line &line, const TextStyle &style) {
    return (style.lineSpacing + (line.endsParagraph ? style.paragraphSpacing : 0)) / 100 * line.size;
}

glm::vec2 TextLayout::extent(const TextStyle &style, const std::vector<Line> &lines) const {
    glm::vec2 size(0);
    if (_characters.empty())
        return size;
    for (const Line &line : lines) {
        size.x = std::max(size.x, line.width);
        size.y += (_face->ascent() + _face->descent()) * line.size;
        if (&line != &lines.back())
            size.y += spacingBelow(line, style);
    }
    return size;
}

glm::vec2 TextLayout::measure(const TextStyle &style, float width) {
    breakLines(style, width, _trial);
    return extent(style, _trial);
}

// --- Placing ---

void TextLayout::place(const TextStyle &style, const Rect &area) {
    const glm::vec4 &margins = style.margins;
    const Rect inner{area.x + margins.x, area.y + margins.w, std::max(0.0f, area.width - margins.x - margins.z),
                     std::max(0.0f, area.height - margins.y - margins.w)};
    _scale = 1;
    if (style.autoSize)
        fitSize(style, inner.size());
    breakLines(style, inner.width / _scale, _lines);
    cutOverflow(style, inner.size());
    placeBaselines(style, inner);
    for (Line &line : _lines)
        placeLine(line, style, inner);
}

void TextLayout::fitSize(const TextStyle &style, glm::vec2 room) {
    const auto fits = [&](float scale) {
        const bool keepsWords = breakLines(style, room.x / scale, _trial);
        const glm::vec2 size = extent(style, _trial) * scale;
        return keepsWords && size.x <= room.x + tolerance && size.y <= room.y + tolerance;
    };
    const float largest =
        std::max(style.largestSize > 0 ? style.largestSize : style.size, 1.0f) / std::max(_size, 1.0f);
    const float smallest = std::min(std::max(style.smallestSize, 1.0f) / std::max(_size, 1.0f), largest);
    if (fits(largest)) {
        _scale = largest;
        return;
    }
    float low = smallest, high = largest;
    for (int step = 0; step < 8; ++step) {
        const float middle = (low + high) / 2;
        (fits(middle) ? low : high) = middle;
    }
    _scale = low;
}

void TextLayout::cutOverflow(const TextStyle &style, glm::vec2 room) {
    _ellipses.clear();
    for (Character &character : _characters)
        character.isCut = false;
    if (style.overflow == TextOverflow::Overflow || style.overflow == TextOverflow::Masking ||
        style.overflow == TextOverflow::ScrollRect)
        return;

    // The first line always stays, and what hangs below the last base line may hang out.
    std::size_t kept = 0;
    for (float height = 0; kept < _lines.size(); ++kept) {
        const Line &line = _lines[kept];
        if (kept > 0 && (height + _face->ascent() * line.size) * _scale > room.y + tolerance)
            break;
        height += (_face->ascent() + _face->descent()) * line.size + spacingBelow(line, style);
    }
    const bool isCut = kept < _lines.size();
    for (std::size_t i = isCut ? _lines[kept].first : _characters.size(); i < _characters.size(); ++i)
        _characters[i].isCut = true;
    _lines.resize(kept);
    for (Line &line : _lines)
        if (line.width * _scale > room.x + tolerance || (isCut && &line == &_lines.back()))
            cutLine(line, style, room.x / _scale);
}

void TextLayout::cutLine(Line &line, const TextStyle &style, float width) {
    Ellipsis ellipsis;
    if (style.overflow == TextOverflow::Ellipsis) {
        const FontFace &face = style.typeface().faceFor(U'…', false, false);
        const std::uint32_t id = face.glyph(U'…');
        const float size = sizeAt(line.first);
        ellipsis.glyph = {
            &face, id, size, {}, float(hb_font_get_glyph_h_advance(face.shaper(), id)) * face.unit() * size};
    }
    std::size_t end = line.end;
    float used = 0;
    for (std::size_t i = line.first; i < line.end; ++i) {
        used += _characters[i].advance;
        if (used + ellipsis.glyph.advance > width + tolerance && !_characters[i].isSpace) {
            end = i;
            break;
        }
    }
    while (end > line.first && _characters[end - 1].isSpace)
        --end;
    for (std::size_t i = end; i < line.end; ++i)
        _characters[i].isCut = true;
    const bool endsParagraph = line.endsParagraph;
    line = lineOver(line.first, end, endsParagraph);
    if (ellipsis.glyph.face) {
        ellipsis.after = end > line.first ? end - 1 : line.first;
        line.width += ellipsis.glyph.advance;
        _ellipses.push_back(ellipsis);
    }
}

void TextLayout::placeBaselines(const TextStyle &style, const Rect &area) {
    float y = 0;
    for (Line &line : _lines) {
        y -= _face->ascent() * line.size;
        line.baseline = y * _scale;
        y -= _face->descent() * line.size + spacingBelow(line, style);
    }
    const Line &first = _lines.front(), &last = _lines.back();
    const float bottom = last.baseline - _face->descent() * last.size * _scale;
    const float capitals = _face->capHeight() * first.size * _scale;
    const float middle = area.centre().y;
    float top = area.top();
    switch (row(style.alignment)) {
    case 1:
        top = middle - bottom / 2;
        break;
    case 2:
        top = area.y - bottom;
        break;
    case 3:
        top = middle - first.baseline;
        break;
    case 4:
        top = middle - (first.baseline + capitals + last.baseline) / 2;
        break;
    case 5:
        top = middle - first.baseline - capitals / 2;
        break;
    }
    for (Line &line : _lines)
        line.baseline += top;
}

void TextLayout::findOrder(const Line &line) {
    _order.resize(line.end - line.first);
    if (!_turns) {
        for (std::size_t i = 0; i < _order.size(); ++i)
            _order[i] = std::int32_t(i);
        return;
    }
    static std::vector<UBiDiLevel> levels;
    levels.clear();
    std::size_t spaces = line.end; // those at the line's end follow the paragraph
    while (spaces > line.first && _characters[spaces - 1].isSpace)
        --spaces;
    for (std::size_t i = line.first; i < line.end; ++i)
        levels.push_back(i < spaces ? _characters[i].level : _characters[i].baseLevel);
    ubidi_reorderVisual(levels.data(), std::int32_t(levels.size()), _order.data());
}

void TextLayout::placeLine(Line &line, const TextStyle &style, const Rect &area) {
    // Spaces at the line's end take no part; what runs from right to left has its end on the left.
    std::size_t end = line.end, spaces = 0;
    while (end > line.first && _characters[end - 1].isSpace)
        --end;
    for (std::size_t i = line.first; i < end; ++i)
        spaces += _characters[i].isSpace;

    const float room = area.width - line.width * _scale;
    float stretch = 0;
    float x = area.x;
    if (column(style.alignment) == 1 || column(style.alignment) == 5)
        x += room / 2;
    else if (column(style.alignment) == 2)
        x += room;
    else if (isJustified(style.alignment) && spaces && room > 0 &&
             (!line.endsParagraph || column(style.alignment) == 4))
        stretch = room / float(spaces);
    line.left = x;

    const bool isReversed = _turns && line.end > line.first && _characters[line.first].baseLevel % 2;
    const auto ellipsis = std::find_if(_ellipses.begin(), _ellipses.end(), [&](const Ellipsis &each) {
        return each.after >= line.first && each.after < std::max(line.end, line.first + 1);
    });
    const auto placeEllipsis = [&] {
        if (ellipsis == _ellipses.end())
            return;
        ellipsis->place = {x, line.baseline};
        x += ellipsis->glyph.advance * _scale;
    };

    findOrder(line);
    if (isReversed) {
        placeEllipsis();
        for (std::size_t i = end; i < line.end; ++i)
            x -= _characters[i].advance * _scale;
    }
    for (const std::int32_t index : _order) {
        const std::size_t at = line.first + std::size_t(index);
        _characters[at].x = x;
        x += _characters[at].advance * _scale + (_characters[at].isSpace && at < end ? stretch : 0);
    }
    if (!isReversed)
        placeEllipsis();
}

const TextLayout::Line &TextLayout::lineOf(std::size_t character) const {
    const auto beyond = std::upper_bound(_lines.begin(), _lines.end(), character,
                                         [](std::size_t at, const Line &line) { return at < line.first; });
    return beyond == _lines.begin() ? _lines.front() : *(beyond - 1);
}

} // namespace engine
