#pragma once

#include "core/states/MonoStateMachine.h"

// The state of the level editor's context, which is always idle.
class LevelEditorState : public MonoStateMachine {
    REGISTERED;

public:
    struct StateIdle : ParentState<LevelEditorState> {};

protected:
    void onCreation() override;
};
