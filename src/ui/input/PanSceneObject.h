#pragma once

#include "ui/input/RayCast.h"

// Moves an object of the world with the finger, and lets it glide on when the finger lifts.
class PanSceneObject {
public:
    PanSceneObject(int controlLayerMask, const engine::Ref<engine::SceneObject> &target, glm::vec2 initialPoint);

    void addPoint(glm::vec2 screenPoint);
    void panTo(glm::vec2 screenPoint);
    // Glides on with the speed between the last two points, also after this helper has gone.
    void applyMoment();
    void stepMoment();

private:
    glm::vec3 lastStep() const;

    int _controlLayerMask;
    engine::Ref<engine::SceneObject> _panningTarget;
    RayCast::Hit _last;
    RayCast::Hit _secondLast;
    double _lastTime;
    double _secondLastTime;
    glm::vec3 _moment{0}; // a frame
};
