#pragma once

#include "ui/modals/MonoModal.h"

// Lists what the mouse and the keys do in the editor. All its words stand in its template.
class ModalLevelEditorHelp : public MonoModal {
    REGISTERED;

public:
    static engine::Ref<ModalLevelEditorHelp> Make();
};
