/*
 * Scales the object by the canvas's width over its own, at the start and after each refit of the
 * canvas.
 */
#include "ui/scenery/WideScenery.h"

#include "engine/draw/Canvas.h"
#include "engine/object/Register.h"
#include "ui/canvas/CanvasManager.h"

#include <algorithm>

using namespace engine;

REGISTER(WideScenery, Component) {
    field("_onlySideways", &WideScenery::_onlySideways);
}

void WideScenery::started() {
    reachTheEdges();
    listen(CanvasManager::OnRefit(), [this] { reachTheEdges(); });
}

void WideScenery::reachTheEdges() {
    const auto canvas = object().outermostComponent<Canvas>();
    if (!canvas)
        return;
    Transform &place = object().transform();
    // A canvas of 2400 over a width of 1920 gives 1.25. A narrower canvas gives less than 1, which
    // is raised to 1 so that the scenery doesn't shrink.
    const float growth = std::max(1.0f, canvas->size().x / place.rect().width);
    place.setLocalScale({growth, _onlySideways ? 1 : growth, 1});
}
