#include "ui/input/PanSceneObject.h"

#include "engine/base/Time.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Waiting.h"

#include <glm/common.hpp>
#include <glm/vector_relational.hpp>

using namespace engine;

namespace {

constexpr double frameLength = 0.015; // seconds
constexpr float keptSpeed = 0.9f;     // from frame to frame
constexpr float slowest = 0.5f;

void shift(const Ref<SceneObject> &object, glm::vec3 way) {
    if (object)
        object->transform().setLocalPosition(object->transform().localPosition() + way);
}

} // namespace

PanSceneObject::PanSceneObject(int controlLayerMask, const Ref<SceneObject> &target, glm::vec2 initialPoint)
    : _controlLayerMask(controlLayerMask),
      _panningTarget(target),
      _lastTime(Time::sinceStart()),
      _secondLastTime(_lastTime) {
    addPoint(initialPoint);
}

void PanSceneObject::addPoint(glm::vec2 screenPoint) {
    _secondLast = std::exchange(_last, RayCast::First(screenPoint, _controlLayerMask));
    _secondLastTime = std::exchange(_lastTime, Time::sinceStart());
}

// Beyond the world's edge nothing is hit, and nothing moves.
glm::vec3 PanSceneObject::lastStep() const {
    return _last && _secondLast ? _last.point - _secondLast.point : glm::vec3(0);
}

void PanSceneObject::panTo(glm::vec2 screenPoint) {
    addPoint(screenPoint);
    shift(_panningTarget, lastStep());
}

void PanSceneObject::applyMoment() {
    if (lastStep() == glm::vec3(0) || _lastTime == _secondLastTime)
        return;
    _moment = lastStep() * float(frameLength / (_lastTime - _secondLastTime));
    stepMoment();
}

void PanSceneObject::stepMoment() {
    shift(_panningTarget, _moment);
    _moment *= keptSpeed;
    if (_panningTarget && glm::any(glm::greaterThan(glm::abs(_moment), glm::vec3(slowest))))
        nextFrame([gliding = *this]() mutable { gliding.stepMoment(); });
}
