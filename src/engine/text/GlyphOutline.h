#pragma once

#include "engine/draw/Texture.h"
#include "engine/object/Transform.h"

#include <glm/vec2.hpp>
#include <vector>

namespace engine {

class FontFace;

// A glyph's outline as straight pieces, and the signed distance field made from it. The field says for each pixel how
// far the outline is, so one small picture stays sharp at every size and also gives bolder strokes, outlines and
// shadows.
class GlyphOutline {
public:
    // At that many pixels a font size; y up.
    GlyphOutline(const FontFace &face, std::uint32_t glyph, float scale);

    bool empty() const { return _lines.empty(); }
    // The picture's place around the glyph, with room for the whole spread.
    Rect frame(int spread) const;
    // One half on the outline, more inside; 0 and 1 are reached a spread away from it.
    Pixels field(int spread) const;

private:
    friend struct GlyphPen;

    struct Line {
        glm::vec2 from;
        glm::vec2 to;
    };

    int windingAt(glm::vec2 point) const;
    std::vector<int> windings(const Rect &area) const;
    std::vector<Line> outerLines() const;

    std::vector<Line> _lines;
};

} // namespace engine
