// How the characters of a text break into lines, and where these lie in its rectangle.
#include "engine/text/FontFace.h"
#include "engine/text/TextLayout.h"

#include <algorithm>
#include <hb.h>
#include <limits>
#include <unicode/ubidi.h>
#include <unicode/ubrk.h>

namespace engine {

namespace {

constexpr float unlimited = std::numeric_limits<float>::infinity();
constexpr float tolerance = 0.01f;

// The members of TextAlignment are each column in each row, in this order.
enum class Column { Left, Centre, Right, Justified, Flush, GeoAligned };
enum class Row { Top, Middle, Bottom, Baseline, Midline, Capline };

// The column repeats every six members and the row changes every six: BottomRight is 14, so 14 % 6
// = 2 is Right and 14 / 6 = 2 is Bottom. Converted, 36, gives Left and a row beyond Capline, which
// no case in placeBaselines matches.
Column columnOf(TextAlignment alignment) {
    return Column(int(alignment) % 6);
}
Row rowOf(TextAlignment alignment) {
    return Row(int(alignment) / 6);
}

} // namespace

// --- Breaking ---

void TextLayout::findBreaks() {
    // Set once, so that the many trial widths of fitSize share one search.
    _knowsBreaks = true;
    UErrorCode error = U_ZERO_ERROR;
    static UBreakIterator *const iterator = ubrk_open(UBRK_LINE, "", nullptr, 0, &error);
    error = U_ZERO_ERROR;
    ubrk_setText(iterator, _markup.text.data(), std::int32_t(_markup.text.size()), &error);
    std::size_t next = 0;
    for (std::int32_t at = ubrk_first(iterator); at != UBRK_DONE; at = ubrk_next(iterator)) {
        while (next < _characters.size() && std::int32_t(_characters[next].start) < at)
            ++next;
        // A boundary inside the previous character gives no break: if that one covers 3 to 5 and
        // the boundary is 4, its end lies beyond it.
        if (next < _characters.size())
            _characters[next].mayBegin |= next == 0 || std::int32_t(endOf(next - 1)) <= at;
    }
}

// Fills each line as far as it goes, in unscaled units, and returns false once a word had to be
// broken, which fitSize asks for. There is at least one line, even for an empty text.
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
        // Spaces may hang over the edge, and a line takes at least one character however narrow
        // the width, so the loop ends. With advances of 3 and a width of 10, "a bcd" overflows at
        // c: the line ends after the space, and b takes its 9 - 6 = 3 along. If the part moved
        // down is still too wide, the second turn breaks the word at i.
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
        // Spaces count only once a letter follows: 5, space 3, 5 is 13 wide, but 5, 5, space 3 is
        // 10.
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
    // y grows upwards, so the bottom margin lifts the origin. Margins wider than the area leave an
    // empty rectangle, not a negative one.
    const Rect inner{area.x + margins.x, area.y + margins.w, std::max(0.0f, area.width - margins.x - margins.z),
                     std::max(0.0f, area.height - margins.y - margins.w)};
    _scale = 1;
    if (style.autoSize)
        fitSize(style, inner.size());
    // The advances stay unscaled, so the width is divided instead: 200 at a scale of 0.5 breaks
    // like 400. Cutting comes before placing, since it drops lines and changes widths that the
    // alignment needs.
    breakLines(style, inner.width / _scale, _lines);
    cutOverflow(style, inner.size());
    placeBaselines(style, inner);
    for (Line &line : _lines)
        placeLine(line, style, inner);
}

void TextLayout::fitSize(const TextStyle &style, glm::vec2 room) {
    // A scale that breaks a word counts as too large, even where the height would do.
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
    // Eight halvings narrow a range from 0.45 to 1.8 down to about 0.005. low is either the
    // smallest scale, which is taken even when it does not fit, or one that passed the test.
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
    // Masking and ScrollRect keep their lines here, as TextMesh clips the quads to the rectangle.
    if (style.overflow == TextOverflow::Overflow || style.overflow == TextOverflow::Masking ||
        style.overflow == TextOverflow::ScrollRect)
        return;

    // The first line always stays, and what hangs below the last base line may hang out.
    std::size_t kept = 0;
    // With ascent 0.8, descent 0.2, size 40, no spacing and a room of 75, the second line needs 40
    // + 32 = 72 and stays; the third needs 112 and goes.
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
    // Where lines were dropped, the last one left is cut even if it fits, so that it can take the
    // ellipsis.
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
    // Room for the ellipsis is kept from the start: at width 100, ellipsis 12 and advances of 20,
    // the fifth character would need 112 and is the first to go.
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
    // Base lines are first found downwards from a top at 0, then moved together to suit the row.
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
    switch (rowOf(style.alignment)) {
    case Row::Top:
        break;
    // bottom is negative: with -80 and the middle at 100, top is 140 and the text reaches down to
    // 60.
    case Row::Middle:
        top = middle - bottom / 2;
        break;
    case Row::Bottom:
        top = area.y - bottom;
        break;
    case Row::Baseline:
        top = middle - first.baseline;
        break;
    case Row::Midline:
        top = middle - (first.baseline + capitals + last.baseline) / 2;
        break;
    case Row::Capline:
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
    // A space between two words may have their level, but once the line ends there it takes the
    // paragraph's. placeLine relies on this: in a line of odd base level these spaces must stand
    // leftmost.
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
    switch (columnOf(style.alignment)) {
    case Column::Left:
        break;
    case Column::Centre:
    case Column::GeoAligned:
        x += room / 2;
        break;
    case Column::Right:
        x += room;
        break;
    case Column::Justified:
    case Column::Flush:
        // A room of 30 and three spaces give 10 to each; without inner spaces the line stays on
        // the left.
        if (spaces && room > 0 && (!line.endsParagraph || columnOf(style.alignment) == Column::Flush))
            stretch = room / float(spaces);
        break;
    }
    line.left = x;

    const bool isReversed = _turns && line.end > line.first && _characters[line.first].baseLevel % 2;
    // An empty line still owns the ellipsis at its first character, hence the upper bound of at
    // least first + 1.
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
        // Trailing spaces come first in the order here, so x steps back to leave them outside the
        // left edge.
        for (std::size_t i = end; i < line.end; ++i)
            x -= _characters[i].advance * _scale;
    }
    for (const std::int32_t index : _order) {
        const std::size_t at = line.first + std::size_t(index);
        _characters[at].x = x;
        x += _characters[at].advance * _scale + (_characters[at].isSpace && at < end ? stretch : 0);
    }
    // cutLine removed the spaces at the end, so x is right behind the last letter.
    if (!isReversed)
        placeEllipsis();
}

const TextLayout::Line &TextLayout::lineOf(std::size_t character) const {
    // Finds the last line that starts at or before the character. Characters of dropped lines get
    // the last line left. place() has to run first, as there must be a line.
    const auto beyond = std::upper_bound(_lines.begin(), _lines.end(), character,
                                         [](std::size_t at, const Line &line) { return at < line.first; });
    return beyond == _lines.begin() ? _lines.front() : *(beyond - 1);
}

} // namespace engine
