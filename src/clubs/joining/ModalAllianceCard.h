#pragma once

#include "ui/modals/StackableModal.h"

// The card of any club.
// Stand-in: it never opens.
class ModalAllianceCard : public StackableModal {
public:
    static engine::Ref<StackableModal> Make(const std::string & /*clubId*/) { return nullptr; }
};
