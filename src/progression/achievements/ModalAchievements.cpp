#include "progression/achievements/ModalAchievements.h"

#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "ui/lists/MonoTray.h"
#include "ui/lists/MonoTrayFiller.h"

REGISTER(ModalAchievements, MonoModal) {
    field("_tray", &ModalAchievements::_tray).required();
    method("Make", &ModalAchievements::Make);
}

engine::Ref<ModalAchievements> ModalAchievements::Make() {
    const auto modal = open<ModalAchievements>("modal/modalAchievements");
    // The window has the first frames to itself; then the rows come, one a frame.
    modal->_tray->setFilling(true);
    engine::after(0.04f, modal.get(), [modal] { modal->_tray->object().component<MonoTrayFiller>()->fill(); });
    return modal;
}

void ModalAchievements::scrollToGroup(int groupType) {
    _tray->scrollToChicklet(groupType - 1);
}
