#pragma once

#include "ui/modals/MonoModal.h"

// Trades in the items of an earlier club event.
// Stand-in: it never opens.
class ModalClubExpired : public MonoModal {
public:
    static engine::Ref<ModalClubExpired> Make() { return nullptr; }
};
