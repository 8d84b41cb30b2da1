#include "platform/notices/ModalOldVersion.h"

#include "core/device/StorePage.h"
#include "engine/object/Register.h"

using namespace engine;

REGISTER(ModalOldVersion, MonoModal) {
    method("tapUpdate", &ModalOldVersion::tapUpdate);
}

Ref<ModalOldVersion> ModalOldVersion::Make() {
    return open<ModalOldVersion>("modal/modalOldVersion");
}

void ModalOldVersion::tapUpdate() {
    Helpers::OpenAppStore();
}
