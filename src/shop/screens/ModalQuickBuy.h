#pragma once

#include "ui/modals/MonoModal.h"

// The dialog that sells what the player lacks right now.
// Stand-in: there is none to open.
class ModalQuickBuy : public MonoModal {
public:
    static engine::Ref<ModalQuickBuy> Make(int /*category*/) { return nullptr; }
};
