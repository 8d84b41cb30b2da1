#pragma once

#include "ui/modals/MonoModal.h"

// Keeps the mouse and the keys from the editor until its maker closes it. It shows itself only when that takes a while.
class ModalLevelEditorWaiting : public MonoModal {
    REGISTERED;

public:
    static engine::Ref<ModalLevelEditorWaiting> Make();

    void processInput() override {}
};
