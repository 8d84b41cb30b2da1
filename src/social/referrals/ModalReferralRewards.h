#pragma once

#include "ui/modals/MonoModal.h"

// Lists the goals of a friend who was brought, each with its prize.
class ModalReferralRewards : public MonoModal {
    REGISTERED;

public:
    static engine::Ref<ModalReferralRewards> Make() { return open<ModalReferralRewards>("modal/modalReferralRewards"); }
};
