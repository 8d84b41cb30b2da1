#pragma once

#include "engine/draw/Texture.h"
#include "engine/object/Transform.h"

namespace engine {

class FontFace;

// Where a glyph is drawn, in parts of the font size from its place on the base line, and where its picture is.
struct AtlasGlyph {
    Ref<Texture> texture; // none when there is nothing to draw
    Rect place;
    Rect window; // from 0 to 1, y down
    bool isColour = false;
};

// The pictures of all glyphs on the screen, each made when it is first needed: distance fields on pages of their own,
// colour emoji on others.
class GlyphAtlas {
public:
    static constexpr int pageSize = 1024; // pixels, of distance fields
    static constexpr int fieldSize = 64;  // pixels a font size
    static constexpr int spread = 6;      // pixels that a field reaches from the outline
    // How far the field reaches from the outline, in parts of the font size: no outline or shadow can be wider.
    static constexpr float reach = float(spread) / fieldSize;
    // By how much a field would change from one side of its texture to the other, if it went on.
    static constexpr float slope = pageSize / (2.0f * spread);

    static const AtlasGlyph &glyph(const FontFace &face, std::uint32_t glyph);
    // A fully covered point, for underlines.
    static const AtlasGlyph &solid();
};

} // namespace engine
