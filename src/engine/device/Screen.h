#pragma once

#include "engine/base/Event.h"
#include "engine/object/Transform.h"

namespace engine {

// The screen or window that the game is shown on, in pixels.
class Screen {
public:
    static glm::ivec2 size();
    static Rect safeArea(); // what no notch or rounded corner covers
    static float dotsPerInch();

    static void setSize(glm::ivec2 size);
    static void setSafeArea(Rect area);
    static void setDotsPerInch(float dots);

    // The size or the safe area has changed; canvases fit themselves before this is raised.
    static Event<> &onChange();
};

} // namespace engine
