#pragma once

#include "ui/modals/MonoModal.h"

// The editor's level browser: all levels, the newest first, with a filter for each status.
class ModalLevelEditorSave : public MonoModal {
    REGISTERED;

public:
    // The callback gets the level to open, -1 for a new one. `saveId` is the level that is open now, or -1.
    static engine::Ref<ModalLevelEditorSave> Make(std::function<void(int)> callback, int saveId);
};
