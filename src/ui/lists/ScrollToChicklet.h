#pragma once

#include "ui/lists/MonoTray.h"

// Scrolls the cell that it is added to into view, and removes itself. A player who drags the list meanwhile has the
// last word. `MonoTray::scrollToChicklet` is the way to it.
class MonoTray::ScrollToChicklet : public engine::Component {
    REGISTERED;

public:
    using PlacementType = MonoTray::PlacementType;

    // Begins in the next frame. Without a scroll view around the cell, only the callback comes.
    void setChicklet(PlacementType placementType, Callback callback, bool allowOverShoot, float duration);

private:
    void scroll();

    PlacementType _placementType = PlacementType::Top;
    Callback _callback;
    bool _allowOverShoot = false; // makes no difference: a list that went beyond its end swings back
    float _duration = 1;
};

// The middle of a cell in the units of an object above it. Right also while everything is scaled to nothing.
glm::vec2 centreWithin(const engine::SceneObject &cell, const engine::SceneObject &above);
