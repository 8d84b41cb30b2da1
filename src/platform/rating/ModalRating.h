#pragma once

#include "ui/modals/MonoModal.h"

// Asks whether the player enjoys the game, then for stars, and after five of them for a rating in the store. Who isn't
// happy is offered a letter to support. It opens at the step after the player's last answer; each tap counts only in
// its own step.
class ModalRating : public MonoModal {
    REGISTERED;

public:
    static engine::Ref<ModalRating> Make();

    void tapEnjoying();
    void tapNotEnjoying();
    void tapGiveFeedback();
    void tapNoFeedback();
    void tapRating(int stars);
    void tapShareNow();
    void tapShareNever();
    void tapShareLater();
    void tapClose();
    void processInput() override { tapClose(); } // the back key

private:
    struct ParentState;
    struct StateEnjoyingGame;
    struct StateGiveFeedback;
    struct StateGiveRating;
    struct StateShareRating;
    struct StateThankYou;

    void openStep();

    Object buttonClose;
};
