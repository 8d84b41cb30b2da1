#pragma once

#include "ui/modals/MonoModal.h"

// The choice of who may join a club.
// Stand-in: it never opens.
class ModalAllianceJoinRules : public MonoModal {
public:
    static engine::Ref<ModalAllianceJoinRules> Make(int /*current*/, std::function<void(int)> /*choice*/) {
        return nullptr;
    }
};
