#pragma once

#include "ui/canvas/CanvasManager.h"

namespace engine {
class HorizontalGroup;
}

// One of the manager's six canvases. With margins its content lies in the child "middle", which a layout group keeps
// inside the safe area.
class CanvasManager::CanvasLayer : public engine::Component {
    REGISTERED;

public:
    // The group whose padding is the safe area of the layer that the object lies on; null when there is none.
    static engine::Ref<engine::HorizontalGroup> MarginsAround(const engine::SceneObject &object);

    void setup(Layer layer, int sortOrder, bool autoMargins);
    // Scales it like that canvas.
    void fit(const engine::Canvas &model, const engine::Padding &padding);
    engine::Ref<engine::SceneObject> container() const { return _middle ? _middle : &object(); }

    // An empty layer is hidden.
    void isEmpty();
    void isNotEmpty();
    void turnOn();
    void turnOff();
    void worldSpaceOn() { ++_worldSpace; }
    void worldSpaceOff() { --_worldSpace; }

private:
    int _offCount = 0;
    int _worldSpace = 0;
    bool _empty = false;
    engine::Ref<engine::SceneObject> _middle;
};
