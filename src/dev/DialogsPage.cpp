/*
 * Puts the prefab named by _board where the lobby would be, and makes the request spinner first
 * unless the scene already has one.
 */
#include "dev/DialogsPage.h"

#include "core/creation/Creation.h"
#include "engine/object/Register.h"
#include "engine/object/Scene.h"
#include "ui/dialogs/SharedRequestSpinner.h"

using namespace engine;

REGISTER(DialogsPage, ModalStackMain) {
    field("_board", &DialogsPage::_board);
}

ModalStack::Modal DialogsPage::makeLobby() {
    if (!Scene::first<SharedRequestSpinner>())
        SharedRequestSpinner::Make();
    return Helpers::create<StackableModal>(_board)->make();
}
