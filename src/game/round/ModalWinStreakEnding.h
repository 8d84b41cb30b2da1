#pragma once

#include "ui/modals/MonoModal.h"

// What is left to do when the draw pile is empty: play a wild card, buy more cards, or give the game up.
class ModalWinStreakEnding : public MonoModal {
    REGISTERED;

public:
    static engine::Ref<ModalWinStreakEnding> Make();
};
