#pragma once

#include "ui/modals/StackableModal.h"

// The solo tournament's screen.
class ModalTournamentInfo : public StackableModal {
    REGISTERED;

public:
    // For the caller to push on the stack.
    static engine::Ref<ModalTournamentInfo> Make();
};
