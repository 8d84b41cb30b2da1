#pragma once

#include "ui/modals/StackableModal.h"

// The search for a club to join.
// Stand-in: there is no such screen.
class ModalAllianceSearch {
public:
    static engine::Ref<StackableModal> Make() { return nullptr; }
};
