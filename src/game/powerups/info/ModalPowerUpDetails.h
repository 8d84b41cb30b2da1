#pragma once

#include "ui/modals/StackableModal.h"

// The screen about the power-ups: what there is of each rarity, how many the player has, and where to get more. Its
// lists fill themselves from the template. The caller pushes it on a `ModalStack`.
class ModalPowerUpDetails : public StackableModal {
    REGISTERED;

public:
    static engine::Ref<ModalPowerUpDetails> Make();

    void addReferal(); // the offer to bring a friend

private:
    Object _getMoreTray;
};
