#pragma once

#include "engine/draw/rendering/ProcessorScreen.h"

namespace engine {

// The renderer's side of the graphics card: the one shader, the buffers, and the calls of a list. Made anew when the
// graphics context is.
class GraphicsCard {
public:
    static GraphicsCard &get();

    // Puts the list into the window, which shows another one, or none that can be relied on. False when nothing is to
    // be done.
    bool show(const DrawList &list, const DrawList *shown, glm::ivec2 size);
    // Into the framebuffer that is bound, as far as its viewport and scissors let it.
    void draw(const DrawList &list, glm::ivec2 size);
    Pixels drawToPixels(const DrawList &list, glm::ivec2 size);

private:
    // The shader with the masks, without them, or for mere pictures.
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

    Program link(const char *kind) const;
    void use(const Program &program);
    void growIndices(std::size_t quads);
    bool isMerePicture(const DrawList::Vertex *corners) const;
    void drawByKind(const DrawList &list, const DrawList::Call &call);
    static void drawQuads(std::uint32_t first, std::uint32_t count);
    void setMasks(const DrawList &list, int innermost);

    int _life = 0;
    bool _isProcessor = false;
    ProcessorScreen _processorScreen;
    Program _plain;
    Program _masked;
    Program _picture; // for a processor alone
    const Program *_inUse = nullptr;
    glm::vec2 _screen{0};
    unsigned _arrangement = 0;
    unsigned _vertices = 0;
    unsigned _indices = 0;
    std::size_t _indexedQuads = 0;
};

} // namespace engine
