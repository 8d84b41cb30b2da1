/*
 * Registers the editor's help dialog and opens it from its template, nothing more.
 */
#include "editor/levels/ModalLevelEditorHelp.h"

#include "engine/object/Register.h"

REGISTER(ModalLevelEditorHelp, MonoModal) {}

engine::Ref<ModalLevelEditorHelp> ModalLevelEditorHelp::Make() {
    return open<ModalLevelEditorHelp>("modal/modalLevelEditorHelp");
}
