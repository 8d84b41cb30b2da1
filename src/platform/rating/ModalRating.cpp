/*
 * Leads the player from a question about the game to stars, and from there to the store or to
 * feedback. `openStep` resumes at the step that fits the stored rating state; after that the taps
 * move between the steps, and most report a new rating state first. Each answer checks that its
 * own step is showing, so a tap that comes late or twice changes nothing.
 */
#include "platform/rating/ModalRating.h"

#include "core/device/StorePage.h"
#include "engine/object/Register.h"
#include "platform/rating/RatingState.h"
#include "platform/settings/ModalSupport.h"
#include "ui/modals/ModalStack.h"

using namespace engine;
using Helpers::SendRatingState;

static constexpr int mostStars = 5;

// The defaults for the steps: no close button, and a close tap that just closes. Entering a step
// sets the button anew, so one step's choice doesn't carry over to the next.
struct ModalRating::ParentState : MonoStateMachine::ParentState<ModalRating> {
    void enter(const ValueMap &) override { _m->buttonClose->setActive(showsClose()); }
    virtual bool showsClose() const { return false; }
    virtual void tapClose() { _m->close(); }
};
struct ModalRating::StateEnjoyingGame : ParentState {
    void tapClose() override {} // unanswered, it would come back at every visit to the lobby
};
struct ModalRating::StateGiveFeedback : ParentState {};
struct ModalRating::StateGiveRating : ParentState {
    bool showsClose() const override { return true; }
    void tapClose() override {
        // Leaving without stars reports `Enjoying`, which `openStep` maps back to this step.
        SendRatingState(RatingState::Enjoying);
        _m->close();
    }
};
// It has no close button: the player leaves through one of the three share answers, and each
// reports its own rating state.
struct ModalRating::StateShareRating : ParentState {};
struct ModalRating::StateThankYou : ParentState {
    bool showsClose() const override { return true; }
};

REGISTER(ModalRating, MonoModal) {
    field("buttonClose", &ModalRating::buttonClose).required();
    method("tapEnjoying", &ModalRating::tapEnjoying);
    method("tapNotEnjoying", &ModalRating::tapNotEnjoying);
    method("tapGiveFeedback", &ModalRating::tapGiveFeedback);
    method("tapNoFeedback", &ModalRating::tapNoFeedback);
    method("tapRating", &ModalRating::tapRating);
    method("tapShareNow", &ModalRating::tapShareNow);
    method("tapShareNever", &ModalRating::tapShareNever);
    method("tapShareLater", &ModalRating::tapShareLater);
    method("tapClose", &ModalRating::tapClose);
    state<StateEnjoyingGame>("StateEnjoyingGame");
    state<StateGiveFeedback>("StateGiveFeedback");
    state<StateGiveRating>("StateGiveRating");
    state<StateShareRating>("StateShareRating");
    state<StateThankYou>("StateThankYou");
}

Ref<ModalRating> ModalRating::Make() {
    const auto modal = open<ModalRating>("modal/modalRating");
    modal->openStep();
    return modal;
}

// Turns the stored state into a step. Someone who said no is asked the first question again, while
// one who gave five stars, or wanted a reminder, goes straight to the store question.
void ModalRating::openStep() {
    switch (Helpers::MyRatingState()) {
    case RatingState::NeverAsked:
    case RatingState::NotEnjoying:
        toState<StateEnjoyingGame>();
        break;
    case RatingState::Enjoying:
        toState<StateGiveRating>();
        break;
    case RatingState::FiveStars:
    case RatingState::RemindLater:
        toState<StateShareRating>();
        break;
    // What remains, such as `FewStars`, `WentToStore` or `DeclinedStore`, needs no further
    // question.
    default:
        toState<StateThankYou>();
    }
}

void ModalRating::tapEnjoying() {
    if (!isIn<StateEnjoyingGame>())
        return;
    SendRatingState(RatingState::Enjoying);
    toState<StateGiveRating>();
}

void ModalRating::tapNotEnjoying() {
    if (!isIn<StateEnjoyingGame>())
        return;
    SendRatingState(RatingState::NotEnjoying);
    toState<StateGiveFeedback>();
}

void ModalRating::tapGiveFeedback() {
    if (!isIn<StateGiveFeedback>())
        return;
    // Feedback is written in the support dialog, which is handed to the stack before this one
    // closes.
    ModalStack::Show(ModalSupport::Make());
    close();
}

void ModalRating::tapNoFeedback() {
    if (isIn<StateGiveFeedback>())
        close();
}

void ModalRating::tapRating(int stars) {
    if (!isIn<StateGiveRating>())
        return;
    // Five stars lead to the store question; four are reported as `FewStars` and lead to feedback
    // instead.
    if (stars == mostStars) {
        SendRatingState(RatingState::FiveStars, stars);
        toState<StateShareRating>();
    } else {
        SendRatingState(RatingState::FewStars, stars);
        toState<StateGiveFeedback>();
    }
}

void ModalRating::tapShareNow() {
    if (!isIn<StateShareRating>())
        return;
    // Reported before the store opens, since that can take the player out of the game.
    SendRatingState(RatingState::WentToStore);
    Helpers::OpenAppStore();
    close();
}

void ModalRating::tapShareNever() {
    if (!isIn<StateShareRating>())
        return;
    // This state falls to the default in `openStep`, so the store question isn't put again.
    SendRatingState(RatingState::DeclinedStore);
    close();
}

void ModalRating::tapShareLater() {
    if (!isIn<StateShareRating>())
        return;
    // `openStep` maps this state to the store question, so the next opening starts there.
    SendRatingState(RatingState::RemindLater);
    close();
}

void ModalRating::tapClose() {
    // The current step decides what the tap does. The cast gives null when no step of this dialog
    // is active, and the tap is then ignored.
    if (const auto step = std::dynamic_pointer_cast<ParentState>(state()))
        step->tapClose();
}
