#include "engine/device/Screen.h"

#include "engine/base/Static.h"
#include "engine/draw/Canvas.h"

namespace engine {

namespace {
struct State {
    glm::ivec2 size{1920, 1080};
    Rect safeArea{0, 0, 1920, 1080};
    float dotsPerInch = 160;
    Event<> onChange;
};
Static<State> state;
} // namespace

glm::ivec2 Screen::size() {
    return state->size;
}
Rect Screen::safeArea() {
    return state->safeArea;
}
float Screen::dotsPerInch() {
    return state->dotsPerInch;
}
Event<> &Screen::onChange() {
    return state->onChange;
}

void Screen::setSize(glm::ivec2 size) {
    if (size == state->size)
        return;
    state->size = size;
    setSafeArea({0, 0, float(size.x), float(size.y)});
}

void Screen::setSafeArea(Rect area) {
    state->safeArea = area;
    Canvas::fitAll();
    state->onChange.raise();
}

void Screen::setDotsPerInch(float dots) {
    state->dotsPerInch = dots;
}

} // namespace engine
