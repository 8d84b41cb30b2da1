#pragma once

#include "ui/modals/StackableModal.h"

class User;

// Stand-in: it never opens.
class ModalMessages : public StackableModal {
    REGISTERED;

public:
    static engine::Ref<ModalMessages> Make();
};
