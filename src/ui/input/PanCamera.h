#pragma once

#include "ui/input/RayCast.h"

// Moves what stands for the viewer against the finger, so that the point of the world below the finger stays there.
// The engine's own view never moves: without a target, the way is only measured.
class PanCamera {
public:
    enum class DimensionMode { TwoD, ThreeD };

    PanCamera(int controlLayerMask, glm::vec2 initialPoint, DimensionMode mode, glm::vec3 multiplier = glm::vec3(1),
              const engine::Ref<engine::SceneObject> &target = nullptr);

    void addPosition(glm::vec3 point);
    void panTo(glm::vec2 screenPoint);
    glm::vec3 inertia() const { return _delta; } // the last step

private:
    RayCast::Hit under(glm::vec2 screenPoint) const;

    int _controlLayerMask;
    glm::vec3 _p2{0}; // the point before
    glm::vec3 _p1{0};
    DimensionMode _dMode;
    glm::vec3 _delta{0};
    engine::Ref<engine::SceneObject> _target;
    glm::vec3 _muliplier;
};
