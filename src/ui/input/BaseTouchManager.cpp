#include "ui/input/BaseTouchManager.h"

#include "core/config/Config.h"
#include "engine/base/Time.h"
#include "engine/device/Screen.h"
#include "engine/input/Input.h"
#include "engine/object/Register.h"

#include <glm/geometric.hpp>

using namespace engine;

REGISTER(BaseTouchManager, MonoStateMachine) {}

namespace {

constexpr float tapTolerance = 0.1f; // pixels
constexpr float maskedReach = 1000;

bool usesMouse() {
    return Config::HardwarePlatform() == HardwarePlatform::Editor ||
           Config::DistributionPlatform() == DistributionPlatform::FacebookCanvas;
}

} // namespace

void BaseTouchManager::Touch::UpdateTouch(float seconds, glm::vec2 point) {
    _touchTime += seconds;
    _distance += glm::distance(_touchPosition, point);
    _touchPositionPrev = std::exchange(_touchPosition, point);
    if (glm::length(delta()) > tapTolerance)
        _touchType = TouchType::Drag;
}

glm::vec2 BaseTouchManager::Touch::updateDeltaInches() const {
    return updateDelta() / Screen::dotsPerInch();
}

// --- Reading the input ---

void BaseTouchManager::onFrame() {
    service();
    MonoStateMachine::onFrame();
}

void BaseTouchManager::service() {
    _zoomSpeed = 0;
    if (usesMouse())
        readMouse();
    else
        readFingers();
}

void BaseTouchManager::readFingers() {
    const auto &fingers = Input::touches();
    const bool isDown =
        !fingers.empty() && fingers[0].phase != TouchPhase::Ended && fingers[0].phase != TouchPhase::Canceled;
    if (isDown && fingers.size() == 2) {
        const glm::vec2 apart = fingers[0].position - fingers[1].position;
        _zoomSpeed = glm::length(apart) - glm::length(apart - fingers[0].movement + fingers[1].movement);
        if (_zoomLocation == glm::vec3(0))
            _zoomLocation = {(fingers[0].position + fingers[1].position) / 2.0f, 0};
        return;
    }
    _zoomLocation = {};
    if (isDown)
        follow(fingers[0].position);
    else
        lift();
}

void BaseTouchManager::readMouse() {
    _zoomSpeed = Input::wheel().y;
    if (Input::mouseButton())
        follow(Input::mousePosition());
    else
        lift();
}

void BaseTouchManager::follow(glm::vec2 point) {
    if (_currentTouch)
        _currentTouch->UpdateTouch(Time::frame(), point);
    else
        _currentTouch = std::make_shared<Touch>(point);
}

void BaseTouchManager::lift() {
    if (_currentTouch)
        _lastTouch = std::exchange(_currentTouch, nullptr);
}

// --- Rays ---

bool BaseTouchManager::IsPointerOverElement() {
    return Input::isPointerOverElement();
}

const BaseTouchManager::Touch *BaseTouchManager::aim(const Touch *touch) const {
    return IsPointerOverElement() ? nullptr : touch ? touch : _currentTouch.get();
}

RayCast::Hit BaseTouchManager::raycast(const Touch *touch, int layerMask) const {
    const float reach = layerMask == RayCast::everyLayer ? std::numeric_limits<float>::infinity() : maskedReach;
    const Touch *aimed = aim(touch);
    return aimed ? RayCast::First(aimed->position(), layerMask, reach) : RayCast::Hit();
}

RayCast::Hit BaseTouchManager::raycast2D(const Touch *touch, int layerMask) const {
    RayCast::Hit hit = raycast(touch, layerMask);
    hit.point.z = 0;
    return hit;
}

std::vector<RayCast::Hit> BaseTouchManager::raycastAll(const Touch *touch) const {
    const Touch *aimed = aim(touch);
    return aimed ? RayCast::All(aimed->position()) : std::vector<RayCast::Hit>();
}

std::vector<RayCast::Hit> BaseTouchManager::raycastAllZoomLocation() const {
    const Touch pinch(usesMouse() ? Input::mousePosition() : glm::vec2(_zoomLocation));
    return raycastAll(&pinch);
}
