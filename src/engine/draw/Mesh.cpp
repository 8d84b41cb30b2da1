#include "engine/draw/Mesh.h"

namespace engine {

void Mesh::quad(Rect place, Rect window, std::uint32_t colour) {
    vertices.push_back({{place.x, place.y}, {window.x, window.top()}, colour});
    vertices.push_back({{place.x, place.top()}, {window.x, window.y}, colour});
    vertices.push_back({{place.right(), place.top()}, {window.right(), window.y}, colour});
    vertices.push_back({{place.right(), place.y}, {window.right(), window.top()}, colour});
    ++runs.back().quads;
}

} // namespace engine
