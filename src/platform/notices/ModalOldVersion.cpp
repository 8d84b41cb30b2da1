/*
 * Offers the way to the store when the game is too old to go on.
 */
#include "platform/notices/ModalOldVersion.h"

#include "core/config/Config.h"
#include "core/device/StorePage.h"
#include "engine/object/Register.h"
#include "engine/object/Scene.h"

using namespace engine;

REGISTER(ModalOldVersion, MonoModal) {
    method("tapUpdate", &ModalOldVersion::tapUpdate);
}

Ref<ModalOldVersion> ModalOldVersion::Make() {
    // A dialog that is already up is handed back, so repeated calls don't stack. A new one takes
    // its layout by platform: `Dev` has no store.
    const auto shown = Scene::first<ModalOldVersion>();
    const bool hasStore = Config::DistributionPlatform() != DistributionPlatform::Dev;
    return shown ? shown : open<ModalOldVersion>(hasStore ? "modal/modalOldVersion" : "modal/modalOldDesktopVersion");
}

void ModalOldVersion::tapUpdate() {
    Helpers::OpenAppStore();
}
