/*
 * Registers the idle state and enters it on creation, after the base class's own onCreation().
 */
#include "editor/table/LevelEditorState.h"

#include "engine/object/Register.h"

REGISTER(LevelEditorState, MonoStateMachine) {
    state<StateIdle>("StateIdle");
}

void LevelEditorState::onCreation() {
    MonoStateMachine::onCreation();
    toState<StateIdle>();
}
