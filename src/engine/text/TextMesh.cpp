/*
 * Appends the quads of a placed text to a mesh, layer upon layer, so that later ones cover earlier
 * ones. draw() turns the material's weight and widths into thresholds of the distance field, then
 * sends the shown characters through drawLayer() and drawGlyph() once for each layer, and adds the
 * underlines last. Places come from the layout, whose advances and offsets still have to be
 * multiplied by its scale. begin() must come before quad(): it continues or opens a run, and
 * quad() counts itself in the last one. Mesh, layout and style are held by reference and must
 * outlive the object.
 */
#include "engine/text/TextMesh.h"

#include "engine/text/FontFace.h"
#include "engine/text/GlyphAtlas.h"

namespace engine {

namespace {

// A letter 10 high leans 2 further to the right at its top than at its bottom.
constexpr float slantOfItalics = 0.2f;
constexpr float weightOfBold = 0.03f; // for fonts without a bold face, in parts of the font size
// Any further out, the smoothed edge would show where the field itself ends.
constexpr float outermostEdge = 0.12f;

// Rounds to bytes with red lowest: 0.5 becomes 128. The clamp keeps a part above 1 from spilling
// into the next byte.
std::uint32_t pack(const Colour &colour) {
    const auto part = [](float value) { return std::uint32_t(std::clamp(value, 0.0f, 1.0f) * 255 + 0.5f); };
    return part(colour.red) | part(colour.green) << 8 | part(colour.blue) << 16 | part(colour.alpha) << 24;
}

// Both alphas multiply, so shadow and outline fade with their letter: 0.5 over a letter at 128
// gives 64.
std::uint32_t withAlphaOf(const Colour &colour, std::uint32_t other) {
    return pack(colour.withAlpha(colour.alpha * float(other >> 24) / 255));
}

// A length in parts of the font size, as a difference within the field.
float inField(float length) {
    // The range of 1 covers reach on either side of the letter's edge, so a length of reach
    // becomes 0.5.
    return length / (2 * GlyphAtlas::reach);
}

} // namespace

TextMesh::TextMesh(Mesh &mesh, const TextLayout &layout, const TextStyle &style, const Rect &area)
    : _mesh(mesh),
      _layout(layout),
      _style(style),
      _area(area),
      _clips(style.overflow == TextOverflow::Masking || style.overflow == TextOverflow::ScrollRect) {}

void TextMesh::draw(const Material *material, std::size_t shownCharacters, std::span<const Colours> colours) {
    const std::size_t shown = std::min(shownCharacters, _layout.characters().size());
    // Lower values lie further out, so weight and outline width are taken off: a weight that is
    // 0.05 in the field puts the edge at 0.45.
    const float edge = 0.5f - inField(material ? material->weight : 0);
    const float outline = std::max(edge - inField(material ? material->outlineWidth : 0), outermostEdge);
    // The shadow starts from the outline's edge, so that it is as wide as the outlined letter.
    if (material && material->shadow.alpha > 0)
        drawLayer({outline, inField(material->shadowSoftness), material->shadowOffset, material->shadow}, shown,
                  colours);
    if (material && material->outlineWidth > 0)
        drawLayer({outline, 0, {}, material->outline}, shown, colours);
    drawLayer({edge, 0, {}, std::nullopt}, shown, colours);
    drawUnderlines(shown, colours);
}

TextMesh::Ink TextMesh::inkOf(std::size_t character, std::span<const Colours> colours) const {
    // Needs the colours sorted by character index.
    const auto own = std::lower_bound(colours.begin(), colours.end(), character,
                                      [](const Colours &each, std::size_t index) { return each.first < index; });
    if (own != colours.end() && own->first == character) {
        Ink ink{{}, false};
        std::transform(own->second.begin(), own->second.end(), ink.corners.begin(), pack);
        return ink;
    }
    const std::optional<Colour> &colour = _layout.markup().spans[_layout.characters()[character].span].colour;
    const std::uint32_t packed = pack(colour.value_or(white));
    // Only letters without a colour from the markup or the caller are tinted.
    return {{packed, packed, packed, packed}, !colour};
}

void TextMesh::drawLayer(const Layer &layer, std::size_t shown, std::span<const Colours> colours) {
    const auto inkIn = [&](std::size_t character) {
        Ink ink = inkOf(character, colours);
        if (layer.colour) {
            ink.tinted = false;
            for (std::uint32_t &corner : ink.corners)
                corner = withAlphaOf(*layer.colour, corner);
        }
        return ink;
    };
    for (std::size_t i = 0; i < shown; ++i) {
        const TextLayout::Character &character = _layout.characters()[i];
        const std::span<const TextLayout::Glyph> glyphs = _layout.glyphsOf(i);
        if (character.isCut || character.isSpace || glyphs.empty())
            continue;
        const Ink ink = inkIn(i);
        glm::vec2 pen(character.x, _layout.lineOf(i).baseline);
        for (const TextLayout::Glyph &glyph : glyphs) {
            drawGlyph(glyph, pen, _layout.markup().spans[character.span], layer, ink);
            pen.x += glyph.advance * _layout.scale();
        }
    }
    // An ellipsis appears with the character it follows, so a partly shown text does not end in it
    // too early.
    for (const TextLayout::Ellipsis &ellipsis : _layout.ellipses())
        if (ellipsis.after < shown)
            drawGlyph(ellipsis.glyph, ellipsis.place, _layout.markup().spans[_layout.characters()[ellipsis.after].span],
                      layer, inkIn(ellipsis.after));
}

void TextMesh::drawGlyph(const TextLayout::Glyph &glyph, glm::vec2 pen, const Markup::Span &span, const Layer &layer,
                         const Ink &ink) {
    const float size = glyph.size * _layout.scale();
    pen += glyph.offset * _layout.scale() + layer.offset * size;
    if (!glyph.face) {
        // Sprites have no distance field, and so neither shadow nor outline.
        if (layer.colour)
            return;
        const Sprite &sprite = *_layout.sprite(glyph);
        begin(sprite.texture, false, 0, 0, false);
        quad({pen.x, pen.y, glyph.advance * _layout.scale(), size}, sprite.window, 0, ink);
        return;
    }

    const AtlasGlyph &picture = GlyphAtlas::glyph(*glyph.face, glyph.id);
    if (!picture.texture || (picture.isColour && layer.colour))
        return;
    const Rect place{pen.x + picture.place.x * size, pen.y + picture.place.y * size, picture.place.width * size,
                     picture.place.height * size};
    if (picture.isColour) {
        // Sets red, green and blue to full and keeps alpha, so 0x80332211 becomes 0x80FFFFFF: the
        // picture shows its own colours but still fades.
        const std::uint32_t opaque = 0x00FFFFFF;
        begin(picture.texture, false, 0, 0, false);
        quad(place, picture.window, 0,
             {{ink.corners[0] | opaque, ink.corners[1] | opaque, ink.corners[2] | opaque, ink.corners[3] | opaque},
              false});
        return;
    }
    const bool isThickened = span.bold && !_style.typeface().hasBold();
    const float edge = layer.edge - (isThickened ? inField(weightOfBold) : 0);
    begin(picture.texture, true, std::max(edge, 0.02f), layer.softness, ink.tinted);
    // Slanted around the base line.
    const float slant = span.italic ? slantOfItalics : 0;
    // Below the base line the slant goes left: a letter from 3 below to 7 above shifts by -0.6 at
    // the bottom and 1.4 at the top.
    quad({place.x + slant * (place.y - pen.y), place.y, place.width, place.height}, picture.window,
         slant * place.height, ink);
}

void TextMesh::drawUnderlines(std::size_t shown, std::span<const Colours> colours) {
    for (std::size_t i = 0; i < shown; ++i) {
        const TextLayout::Character &character = _layout.characters()[i];
        if (character.isCut || character.endsLine || !_layout.markup().spans[character.span].underlined)
            continue;
        const TextLayout::Line &line = _layout.lineOf(i);
        if (character.isSpace && i + 1 == line.end)
            continue;
        // One face for bold and plain letters alike, so that the underline keeps its height and
        // thickness where they meet.
        const FontFace &face = _style.typeface().face(false);
        const float size = _layout.sizeAt(i) * _layout.scale(), thickness = face.underlineThickness() * size;
        const float middle = line.baseline - face.underline() * size;
        const AtlasGlyph &solid = GlyphAtlas::solid();
        const Ink ink = inkOf(i, colours);
        begin(solid.texture, true, 0.5f, 0, ink.tinted);
        quad({character.x, middle - thickness / 2, character.advance * _layout.scale(), thickness}, solid.window, 0,
             ink);
    }
}

void TextMesh::begin(const Ref<Texture> &texture, bool distanceField, float edge, float softness, bool tinted) {
    // Only the last run can grow: joining an earlier one would change what is drawn over what.
    if (!_mesh.runs.empty()) {
        const Mesh::Run &last = _mesh.runs.back();
        if (last.texture == texture && last.distanceField == distanceField && last.edge == edge &&
            last.softness == softness && last.tinted == tinted)
            return;
    }
    _mesh.runs.push_back({texture, std::uint32_t(_mesh.vertices.size() / 4), 0, distanceField, edge, softness, tinted});
}

// The upper edge is moved to the right by the slant.
void TextMesh::quad(Rect place, Rect window, float slant, const Ink &ink) {
    // Cuts the picture's window by the same share as the quad: 5 off the left of a width of 20
    // takes a quarter off the window. Empty quads are kept out, as the scale divides by their
    // size.
    if (_clips && place.width > 0 && place.height > 0) {
        const Rect whole = place;
        const float right = std::min(place.right(), _area.right()), top = std::min(place.top(), _area.top());
        place.x = std::max(place.x, _area.x);
        place.y = std::max(place.y, _area.y);
        place.width = right - place.x;
        place.height = top - place.y;
        if (place.width <= 0 || place.height <= 0)
            return;
        const glm::vec2 scale = window.size() / whole.size();
        // The window runs downwards, so what the top loses is added to its y.
        window = {window.x + (place.x - whole.x) * scale.x, window.y + (whole.top() - place.top()) * scale.y,
                  place.width * scale.x, place.height * scale.y};
    }
    _mesh.vertices.push_back({{place.x, place.y}, {window.x, window.top()}, ink.corners[0]});
    _mesh.vertices.push_back({{place.x + slant, place.top()}, {window.x, window.y}, ink.corners[1]});
    _mesh.vertices.push_back({{place.right() + slant, place.top()}, {window.right(), window.y}, ink.corners[2]});
    _mesh.vertices.push_back({{place.right(), place.y}, {window.right(), window.top()}, ink.corners[3]});
    ++_mesh.runs.back().quads;
}

} // namespace engine
