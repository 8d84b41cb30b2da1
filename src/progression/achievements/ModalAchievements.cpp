#include "progression/achievements/ModalAchievements.h"

#include "engine/object/Register.h"
#include "ui/lists/MonoTray.h"

REGISTER(ModalAchievements, MonoModal) {
    field("_tray", &ModalAchievements::_tray).required();
    method("Make", &ModalAchievements::Make);
}

engine::Ref<ModalAchievements> ModalAchievements::Make() {
    return open<ModalAchievements>("modal/modalAchievements");
}

void ModalAchievements::scrollToGroup(int groupType) {
    _tray->scrollToChicklet(groupType - 1);
}
