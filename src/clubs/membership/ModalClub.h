#pragma once

#include "ui/modals/StackableModal.h"

// The club's dialog, in which cards always show their suits.
// Stand-in: it never opens.
class ModalClub {
public:
    static engine::Ref<StackableModal> Make() { return nullptr; }
    static bool IsOpen() { return false; }
};
