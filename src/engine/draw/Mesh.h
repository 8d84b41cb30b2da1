#pragma once

#include "engine/draw/Texture.h"
#include "engine/object/Transform.h"

#include <glm/vec2.hpp>
#include <vector>

namespace engine {

// The quads that make up an element, in its own units around its pivot. Kept until the element's looks or size change;
// moving, turning, tinting and fading it don't touch the mesh.
struct Mesh {
    struct Vertex {
        glm::vec2 position;
        glm::vec2 window;                  // in the texture, 0 to 1, y down
        std::uint32_t colour = 0xFFFFFFFF; // red in the lowest byte
    };
    // Quads that are drawn alike.
    struct Run {
        Ref<Texture> texture; // none draws plain colour
        std::uint32_t firstQuad = 0;
        std::uint32_t quads = 0;
        // Distance fields only: where the edge lies in the field (0 to 1) and how wide it fades beyond the sharp edge.
        bool distanceField = false;
        float edge = 0.5f;
        float softness = 0;
        bool tinted = true; // takes the element's colour; outlines and colour emoji take only its alpha
    };

    std::vector<Vertex> vertices; // four a quad: lower left, upper left, upper right, lower right
    std::vector<Run> runs;
    Rect bounds; // around all vertices, once the mesh is filled

    void clear() {
        vertices.clear();
        runs.clear();
    }
    // Adds a quad to the last run, which the caller has begun.
    void quad(Rect place, Rect window, std::uint32_t colour = 0xFFFFFFFF);
    void begin(const Ref<Texture> &texture);
    void measure();
};

} // namespace engine
