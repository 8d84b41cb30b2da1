#pragma once

#include "ui/modals/StackableModal.h"

// The screen about the power-ups and the player's stock of them; the caller pushes it on a `ModalStack`.
// Stand-in: there is none to open.
class ModalPowerUpDetails : public StackableModal {
public:
    static engine::Ref<ModalPowerUpDetails> Make() { return nullptr; }
};
