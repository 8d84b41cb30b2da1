/*
 * Opens the missions dialog on a tap, and at the start shows or hides its own object by the
 * setting "missions_active".
 */
#include "progression/missions/MissionsSign.h"

#include "core/config/Settings.h"
#include "engine/object/Register.h"
#include "progression/missions/ModalMissions.h"
#include "ui/modals/ModalStack.h"

REGISTER(MissionsSign, engine::Component) {
    method("tapOpen", &MissionsSign::tapOpen);
}

void MissionsSign::started() {
    object().setActive(Helpers::settingBool("missions_active"));
}

void MissionsSign::tapOpen() {
    ModalStack::Show(ModalMissions::Make());
}
