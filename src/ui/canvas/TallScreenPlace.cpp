/*
 * Moves its object between its authored parent and a second place, at start and on each refit, by
 * the proportions of the layers.
 */
#include "ui/canvas/TallScreenPlace.h"

#include "engine/object/Register.h"
#include "ui/canvas/CanvasManager.h"

using namespace engine;

REGISTER(TallScreenPlace, Component) {
    field("_tall", &TallScreenPlace::_tall).required();
}

static constexpr float widestTallScreen = 1.4f;

void TallScreenPlace::started() {
    _wide = object().parent();
    settle();
    listen(CanvasManager::OnRefit(), [this] { settle(); });
}

void TallScreenPlace::settle() {
    const glm::vec2 screen = CanvasManager::SizeDelta();
    // 1440 × 1080 is tall, as 1440 < 1512; 1920 × 1080 isn't, and neither is a size of zero.
    const bool isTall = screen.x < screen.y * widestTallScreen;
    if (const auto &place = isTall ? _tall : _wide; object().parent() != place)
        object().setParent(place, false);
}
