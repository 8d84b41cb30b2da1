#pragma once

#include "ui/modals/MonoModal.h"

// The carousel of the live events.
// Stand-in: it never opens.
class ModalEvents {
public:
    static engine::Ref<MonoModal> Make(int /*index*/) { return nullptr; }
};
