#pragma once

#include "engine/draw/Material.h"
#include "engine/draw/Mesh.h"
#include "engine/text/TextLayout.h"

#include <array>

namespace engine {

// Turns a laid-out text into quads: shadows first, then outlines, letters with their underlines, and sprites.
class TextMesh {
public:
    // A character's own colours, in the order of a quad's corners.
    using Colours = std::pair<std::size_t, std::array<Colour, 4>>;

    TextMesh(Mesh &mesh, const TextLayout &layout, const TextStyle &style, const Rect &area);

    void draw(const Material *material, std::size_t shownCharacters, std::span<const Colours> colours);

private:
    // One of the layers that a distance field gives.
    struct Layer {
        float edge = 0.5f;
        float softness = 0;
        glm::vec2 offset{0};
        std::optional<Colour> colour; // none: that of each letter
    };
    struct Ink {
        std::array<std::uint32_t, 4> corners;
        bool tinted;
    };

    void drawLayer(const Layer &layer, std::size_t shown, std::span<const Colours> colours);
    void drawGlyph(const TextLayout::Glyph &glyph, glm::vec2 pen, const Markup::Span &span, const Layer &layer,
                   const Ink &ink);
    void drawUnderlines(std::size_t shown, std::span<const Colours> colours);
    void quad(Rect place, Rect window, float slant, const Ink &ink);
    void begin(const Ref<Texture> &texture, bool distanceField, float edge, float softness, bool tinted);
    Ink inkOf(std::size_t character, std::span<const Colours> colours) const;

    Mesh &_mesh;
    const TextLayout &_layout;
    const TextStyle &_style;
    const Rect _area;
    const bool _clips;
};

} // namespace engine
