#pragma once

#include "engine/object/Ref.h"
#include "engine/text/Font.h"

#include <glm/vec4.hpp>

namespace engine {

// Where the lines lie in the text's rectangle: six places from side to side in each of six from top to bottom. The
// names are those that tables and servers use.
enum class TextAlignment {
    TopLeft,
    Top,
    TopRight,
    TopJustified, // lines as wide as the rectangle, but for the last of a paragraph
    TopFlush,     // the last too
    TopGeoAligned,
    Left,
    Center,
    Right,
    Justified,
    Flush,
    CenterGeoAligned,
    BottomLeft,
    Bottom,
    BottomRight,
    BottomJustified,
    BottomFlush,
    BottomGeoAligned,
    BaselineLeft, // the first base line in the middle
    Baseline,
    BaselineRight,
    BaselineJustified,
    BaselineFlush,
    BaselineGeoAligned,
    MidlineLeft, // the middle between top and base line of the letters, whatever hangs below
    Midline,
    MidlineRight,
    MidlineJustified,
    MidlineFlush,
    MidlineGeoAligned,
    CaplineLeft,
    Capline,
    CaplineRight,
    CaplineJustified,
    CaplineFlush,
    CaplineGeoAligned,
    Converted,
};

// Templates also write "centre" and "topLeft".
template <class T> struct FieldType;
template <> struct FieldType<TextAlignment>;

// What happens to a text that is larger than its rectangle.
enum class TextOverflow {
    Overflow,   // shown all the same
    Ellipsis,   // ends with "…"
    Masking,    // cut at the edges
    Truncate,   // ends with the last character that fits
    ScrollRect, // like Masking
    Page,       // like Truncate
    Linked,     // like Truncate
};

// How a text is set. Spacings are hundredths of the font size, as the tables have them.
struct TextStyle {
    Ref<Font> font; // none is the standard one
    float size = 40;
    TextAlignment alignment = TextAlignment::Left;
    TextOverflow overflow = TextOverflow::Overflow;
    bool wrap = true;
    bool markup = true;
    bool escapes = false;
    bool kerning = true;
    bool autoSize = false; // the largest size between the two bounds at which the text fits
    float smallestSize = 18;
    float largestSize = 72;
    float characterSpacing = 0;
    float wordSpacing = 0;
    float lineSpacing = 0;
    float paragraphSpacing = 0;
    glm::vec4 margins{0}; // left, top, right, bottom

    const Font &typeface() const { return font ? *font : *Font::standard(); }
};

} // namespace engine
