#include "game/views/SharedDeckArea.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(SharedDeckArea, MonoStateMachine) {}

Ref<SharedDeckArea> SharedDeckArea::Make() {
    return {};
}
Ref<SceneObject> SharedDeckArea::faceDownTransform() const {
    return {};
}
Ref<SceneObject> SharedDeckArea::nextFaceDownTransform() const {
    return {};
}
void SharedDeckArea::addListeners() {}
void SharedDeckArea::removeListeners() {}
void SharedDeckArea::tapFaceDown() {}
void SharedDeckArea::tapLeave() {}
void SharedDeckArea::disableDrawButton() {}
void SharedDeckArea::enableDrawButton() {}
void SharedDeckArea::updateCardCount() {}
void SharedDeckArea::addCardCounter() {}
void SharedDeckArea::retractLeaveArea() {}
void SharedDeckArea::playShakeAnimation() {}
void SharedDeckArea::animateIn(std::function<void()>) {}
void SharedDeckArea::animateOut(std::function<void()>) {}
