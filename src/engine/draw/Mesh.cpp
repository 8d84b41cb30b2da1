/*
 * Collects an element's quads in runs of one texture each and measures the box around them.
 */
#include "engine/draw/Mesh.h"

namespace engine {

void Mesh::quad(Rect place, Rect window, std::uint32_t colour) {
    // The element's y points up and the texture's down, so the lower corners take the window's
    // top().
    vertices.push_back({{place.x, place.y}, {window.x, window.top()}, colour});
    vertices.push_back({{place.x, place.top()}, {window.x, window.y}, colour});
    vertices.push_back({{place.right(), place.top()}, {window.right(), window.y}, colour});
    vertices.push_back({{place.right(), place.y}, {window.right(), window.top()}, colour});
    ++runs.back().quads;
}

void Mesh::begin(const Ref<Texture> &texture) {
    Run &run = runs.emplace_back();
    run.texture = texture;
    // Four vertices make a quad, so with 12 already there this run begins at quad 3.
    run.firstQuad = std::uint32_t(vertices.size() / 4);
}

void Mesh::measure() {
    if (vertices.empty()) {
        bounds = {};
        return;
    }
    glm::vec2 low = vertices.front().position, high = low;
    for (const Vertex &vertex : vertices) {
        low = glm::min(low, vertex.position);
        high = glm::max(high, vertex.position);
    }
    bounds = {low.x, low.y, high.x - low.x, high.y - low.y};
}

} // namespace engine
