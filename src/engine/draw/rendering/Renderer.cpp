#include "engine/draw/rendering/Renderer.h"

#include "engine/base/Static.h"
#include "engine/device/Screen.h"
#include "engine/device/Window.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/rendering/GraphicsCard.h"

#include <unordered_set>

namespace engine {

namespace {
struct State {
    DrawList list;
    DrawList shown; // what the window shows
    bool stale = true;
    bool passesOver = false;
    int drawCalls = 0;
};
Static<State> state;

void fillList() {
    state->list.fill();
    state->drawCalls = int(state->list.calls().size());
}
} // namespace

void Renderer::draw() {
    if (std::exchange(state->passesOver, false) && !Window::isShown())
        return;
    fillList();
    if (!Window::isShown())
        return;
    if (!GraphicsCard::get().show(state->list, state->stale ? nullptr : &state->shown, Screen::size()))
        return;
    Window::present();
    std::swap(state->list, state->shown);
    state->stale = false;
}

void Renderer::passOver() {
    state->passesOver = true;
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

std::size_t Renderer::pictureBytes() {
    const DrawList &list = Window::isShown() ? state->shown : state->list;
    std::unordered_set<Ref<Texture>> pictures;
    for (const DrawList::Call &call : list.calls())
        pictures.insert(call.textures.begin(), call.textures.begin() + call.textureCount);
    for (const DrawList::MaskPlace &mask : list.masks())
        if (mask.sprite)
            pictures.insert(mask.sprite->texture);
    std::size_t pixels = 0;
    for (const Ref<Texture> &picture : pictures)
        pixels += picture ? std::size_t(picture->width()) * std::size_t(picture->height()) : 0;
    return pixels * 21 / 4; // four bytes each, and the smaller versions
}

} // namespace engine
