/*
 * Registers the dialog that blocks the editor during a wait, and opens it.
 */
#include "editor/levels/ModalLevelEditorWaiting.h"

#include "engine/object/Register.h"

REGISTER(ModalLevelEditorWaiting, MonoModal) {}

engine::Ref<ModalLevelEditorWaiting> ModalLevelEditorWaiting::Make() {
    return open<ModalLevelEditorWaiting>("modal/modalLevelEditorWaiting");
}
