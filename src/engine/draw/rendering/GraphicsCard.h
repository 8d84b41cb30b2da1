#pragma once

#include "engine/draw/rendering/DrawList.h"

namespace engine {

// The renderer's side of the graphics card: the one shader, the buffers, and the calls of a list. Made anew when the
// graphics context is.
class GraphicsCard {
public:
    static GraphicsCard &get();

    void draw(const DrawList &list, glm::ivec2 size);
    Pixels drawToPixels(const DrawList &list, glm::ivec2 size);

private:
    // The shader, with the masks or without them.
    struct Program {
        unsigned name = 0;
        int screen = -1;
        int maskCount = -1;
        int maskToLocal = -1;
        int maskSize = -1;
        int maskWindow = -1;
        int maskBorder = -1;
        int maskWindowBorder = -1;
    };

    GraphicsCard();

    Program link(bool masked) const;
    void send(const DrawList &list);
    void growIndices(std::size_t quads);
    void drawByTexture(const DrawList &list, const DrawList::Call &call);
    static void drawQuads(std::uint32_t first, std::uint32_t count);
    void setMasks(const DrawList &list, int innermost);

    int _life = 0;
    bool _oneTexture = false; // at a time
    Program _plain;
    Program _masked;
    unsigned _arrangement = 0;
    unsigned _vertices = 0;
    unsigned _indices = 0;
    std::size_t _indexedQuads = 0;
};

} // namespace engine
