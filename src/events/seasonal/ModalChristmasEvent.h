#pragma once

#include "ui/modals/MonoModal.h"

// The promotion of a seasonal calendar.
// Stand-in: it never opens.
class ModalChristmasEvent {
public:
    static engine::Ref<MonoModal> Make() { return nullptr; }
};
