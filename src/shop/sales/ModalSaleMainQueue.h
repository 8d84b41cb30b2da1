#pragma once

#include "ui/modals/MonoModal.h"

// The pop-up with the sales of the day.
// Stand-in: it never opens.
class ModalSaleMainQueue {
public:
    static engine::Ref<MonoModal> Make() { return nullptr; }
};
