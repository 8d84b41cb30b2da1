#pragma once

#include "ui/modals/StackableModal.h"

// The standings of the weekly club event.
// Stand-in: it never opens.
class ModalAllianceLeaderboard : public StackableModal {
public:
    static engine::Ref<StackableModal> Make() { return nullptr; }
};
