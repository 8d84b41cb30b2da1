#include "game/powerups/SharedPowerupUI.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(SharedPowerupUI, Component) {}

// Stand-in: nothing is shown yet.
Ref<SharedPowerupUI> SharedPowerupUI::Make() {
    return SceneObject::make("sharedPowerupUI")->add<SharedPowerupUI>();
}
void SharedPowerupUI::started() {}
void SharedPowerupUI::destroyed() {}
void SharedPowerupUI::addPreGameListeners() {}
void SharedPowerupUI::removePostGameListeners() {}
void SharedPowerupUI::animateIn(Callback callback) {
    callback();
}
void SharedPowerupUI::disableInteractables() {}
void SharedPowerupUI::updatePocketCard(int) {}
void SharedPowerupUI::updatePocketCards() {}
void SharedPowerupUI::activatePocketCards() {}
void SharedPowerupUI::createPocketToggles(int) {}
void SharedPowerupUI::setPocketUsedToggles(int) {}
glm::vec3 SharedPowerupUI::togglePosition(int, bool) {
    return {};
}
SharedPowerupUI::Object SharedPowerupUI::extraCardTransform() const {
    return &object();
}
void SharedPowerupUI::spawnCollectionItem(int, const std::shared_ptr<PlayCard> &) {}
void SharedPowerupUI::animateQuickDrawLoss(Callback callback) {
    callback();
}
void SharedPowerupUI::hideQuickDrawTargets() {}
