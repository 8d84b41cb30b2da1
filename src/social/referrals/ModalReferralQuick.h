#pragma once

#include "ui/modals/MonoModal.h"

// A short offer: shows what bringing a friend can pay, and posts an invitation on the player's feed. No screen opens it
// by itself.
class ModalReferralQuick : public MonoModal {
    REGISTERED;

public:
    static engine::Ref<ModalReferralQuick> Make(); // null unless the player is signed in to the social network

    void tapShare();
};
