#pragma once

#include "ui/modals/MonoModal.h"

// The introduction to a rescue event.
// Stand-in: it never opens.
class ModalCupidEducation {
public:
    static engine::Ref<MonoModal> Make(int /*subType*/, const engine::Ref<MonoModal> & /*eventDialog*/) {
        return nullptr;
    }
};
