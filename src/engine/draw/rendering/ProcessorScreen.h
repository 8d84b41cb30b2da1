#pragma once

#include "engine/draw/rendering/DrawList.h"

namespace engine {

class GraphicsCard;

// The window's picture where a processor plays the graphics card. Pixels are dear there: only the parts that change are
// drawn anew, and while even that takes too long, in half the width and height, or a quarter of a very large window's.
// What comes to rest is sharp again.
class ProcessorScreen {
public:
    // See GraphicsCard::show.
    bool show(GraphicsCard &card, const DrawList &list, const DrawList *shown, glm::ivec2 size);

private:
    int pixelFor(double change, glm::ivec2 size);
    void resize(glm::ivec2 size, int pixel);
    glm::ivec2 ownSize() const { return (_size + _pixel - 1) / _pixel; }

    unsigned _frame = 0;
    unsigned _colours = 0;
    glm::ivec2 _size{0};    // of the window
    int _pixel = 1;         // how many of the window's, across and up, one of its own covers
    bool _wasLarge = false; // the last change, too large to be drawn sharply in time
    double _sharpFrom = 0;
    double _coarseUntil = 0; // at the latest, unless a movement is too large again
    // What drawing took lately; the last frames count most.
    double _seconds = 0;
    double _pixels = 0;
};

} // namespace engine
