/*
 * Makes a few static functions callable by text, so that authored steps can use them.
 */
#include "core/actions/CommonActions.h"

#include "engine/object/Register.h"
#include "engine/object/Scene.h"
#include "platform/settings/ModalBonusCode.h"
#include "ui/sound/SoundPlayer.h"

using namespace engine;

// Authored data refers to the texts below, so changing one cuts off the steps that name it.
REGISTER(CommonActions, Component) {
    method("UseBonusCode", &CommonActions::UseBonusCode);
    method("PlaySound", &CommonActions::PlaySound);
    method("SetSceneObjectActive", &CommonActions::SetSceneObjectActive);
}

void CommonActions::UseBonusCode(std::string code) {
    Helpers::ApplyBonusCode(code, nullptr);
}

void CommonActions::PlaySound(std::string sound) {
    SoundPlayer::PlaySound(sound);
}

void CommonActions::SetSceneObjectActive(std::string targetName, bool active) {
    // A target that isn't found is no failure: the method returns normally, and a step that called
    // it goes on.
    if (const auto target = Scene::find(targetName))
        target->setActive(active);
}
