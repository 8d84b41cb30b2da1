/*
 * Flies an arrow to its target at constant speed and turns it on the way. The goal is worked out
 * anew for each move, so a moving target is followed.
 */
#include "tutorial/guides/TutorialArrow.h"

#include "engine/base/Time.h"
#include "engine/device/Screen.h"
#include "engine/object/Register.h"
#include "ui/canvas/CanvasManager.h"

#include <glm/glm.hpp>

using namespace engine;

namespace Vostrand::Tutorial {

static constexpr float unitsPerSecond = 2000;

REGISTER(TutorialArrow, Component) {}

void TutorialArrow::started() {
    _rotator = object().child("rotator");
    if (!_rotator)
        _rotator = &object();
}

void TutorialArrow::setTarget(const Ref<SceneObject> &target) {
    _target = target;
    _arrived = false;
}

glm::vec2 TutorialArrow::aim() const {
    const Transform &place = _target->transform();
    const glm::vec2 middle = place.isRect() ? place.toWorld({place.rect().centre(), 0}) : place.worldPosition();
    // A target beyond the screen is aimed at on the edge: at x 1300 on a screen 1000 wide, the aim
    // is 1000.
    return glm::clamp(middle, glm::vec2(0), glm::vec2(Screen::size()));
}

void TutorialArrow::moveCloser() {
    if (!_target)
        return;
    Transform &place = object().transform();
    const glm::vec2 from = place.worldPosition();
    const glm::vec2 way = aim() + _positionOffset * CanvasManager::PixelsPerUnit() - from;
    const float stride = unitsPerSecond * CanvasManager::PixelsPerUnit() * float(Time::frame());
    // The last stride lands exactly on the goal, and a way of length zero is never normalized.
    _arrived = glm::length(way) <= stride;
    const glm::vec2 to = from + (_arrived ? way : glm::normalize(way) * stride);
    place.setWorldPosition({to, 0});
    // Directly below the target the angle is -90 + 90 = 0. On arrival the last angle stays.
    if (const glm::vec2 back = to - aim(); !_arrived)
        _rotator->transform().setAngle(glm::degrees(std::atan2(back.y, back.x)) + 90);
}

} // namespace Vostrand::Tutorial
