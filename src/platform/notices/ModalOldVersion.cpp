#include "platform/notices/ModalOldVersion.h"

#include "core/device/StorePage.h"
#include "engine/object/Register.h"
#include "engine/object/Scene.h"

using namespace engine;

REGISTER(ModalOldVersion, MonoModal) {
    method("tapUpdate", &ModalOldVersion::tapUpdate);
}

Ref<ModalOldVersion> ModalOldVersion::Make() {
    const auto shown = Scene::first<ModalOldVersion>();
    return shown ? shown : open<ModalOldVersion>("modal/modalOldVersion");
}

void ModalOldVersion::tapUpdate() {
    Helpers::OpenAppStore();
}
