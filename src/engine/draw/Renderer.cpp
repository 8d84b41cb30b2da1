/*
 * Gathers everything to be drawn into a list each frame, and bothers the graphics card only when
 * that list differs from the one on show or a redraw was asked for. Reading the screen fills the
 * same list but leaves the shown one untouched.
 */
#include "engine/draw/Renderer.h"

#include "engine/base/Static.h"
#include "engine/device/Screen.h"
#include "engine/device/Window.h"
#include "engine/draw/GraphicsCard.h"

namespace engine {

namespace {
struct State {
    DrawList list;
    DrawList shown; // what the window shows
    bool stale = true;
    int drawCalls = 0;
};
Static<State> state;

void fillList() {
    state->list.fill();
    state->drawCalls = int(state->list.calls().size());
}
} // namespace

void Renderer::draw() {
    // Filled even without a window, so that the count of draw calls stays current.
    fillList();
    if (!Window::isShown())
        return;
    if (!state->stale && state->list.matches(state->shown))
        return;
    GraphicsCard::get().draw(state->list, Screen::size());
    Window::present();
    // The drawn list becomes the one to compare with; the older one is filled anew next time.
    std::swap(state->list, state->shown);
    state->stale = false;
}

void Renderer::drawAgain() {
    state->stale = true;
}

Pixels Renderer::readScreen() {
    if (!Window::makeContext())
        return {};
    fillList();
    return GraphicsCard::get().drawToPixels(state->list, Screen::size());
}

int Renderer::drawCalls() {
    return state->drawCalls;
}

} // namespace engine
