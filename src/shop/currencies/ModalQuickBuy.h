#pragma once

#include "ui/modals/MonoModal.h"

// The dialog that sells what the player lacks right now.
// Stand-in: there is none to open, so `ResolveML` says that the player can't afford it.
class ModalQuickBuy : public MonoModal {
public:
    static engine::Ref<ModalQuickBuy> Make(int /*category*/) { return nullptr; }
};
