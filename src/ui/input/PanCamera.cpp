#include "ui/input/PanCamera.h"

#include "engine/object/SceneObject.h"

PanCamera::PanCamera(int controlLayerMask, glm::vec2 initialPoint, DimensionMode mode, glm::vec3 multiplier,
                     const engine::Ref<engine::SceneObject> &target)
    : _controlLayerMask(controlLayerMask), _dMode(mode), _target(target), _muliplier(multiplier) {
    addPosition({initialPoint, 0});
}

void PanCamera::addPosition(glm::vec3 point) {
    _p2 = std::exchange(_p1, point);
}

void PanCamera::panTo(glm::vec2 screenPoint) {
    addPosition({screenPoint, 0});
    const RayCast::Hit before = under(_p2), now = under(_p1);
    _delta = before && now ? (before.point - now.point) * _muliplier : glm::vec3(0); // no leap at the world's edge
    if (_target)
        _target->transform().setWorldPosition(_target->transform().worldPosition() + _delta);
}

RayCast::Hit PanCamera::under(glm::vec2 screenPoint) const {
    const bool isFlat = _dMode == DimensionMode::TwoD;
    RayCast::Hit hit = RayCast::First(screenPoint, isFlat ? RayCast::everyLayer : _controlLayerMask);
    if (isFlat)
        hit.point.z = 0;
    return hit;
}
