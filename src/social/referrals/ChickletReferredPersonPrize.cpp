/*
 * Turns the status in its data into one of three states, and lets the state decide what a tap
 * does. Only in `StateReached` does a tap send a claim; the answer then moves the cell to
 * `StateClaimed` without waiting for new data.
 */
#include "social/referrals/ChickletReferredPersonPrize.h"

#include "data/markup/MarrowenMLNode.h"
#include "data/tables/LocalizationLoader.h"
#include "engine/object/Register.h"
#include "server/commands/catalogue/SocialCommands.h"
#include "ui/dialogs/Asking.h"
#include "ui/dialogs/ModalMessage.h"

using namespace engine;

REGISTER(ChickletReferredPersonPrize, MonoChicklet) {
    method("tapMe", &ChickletReferredPersonPrize::tapMe);
    state<StateNotReached>("StateNotReached");
    state<StateReached>("StateReached");
    state<StateClaimed>("StateClaimed");
}

TieInDataSource ChickletReferredPersonPrize::process(TieInDataSource data) {
    // A number outside the enum ends in `StateNotReached`, where nothing can be claimed.
    const auto status = Status(data.getInt("status"));
    if (status == Status::Collected)
        toState<StateClaimed>();
    else if (status == Status::Ready)
        toState<StateReached>();
    else
        toState<StateNotReached>();
    return data;
}

void ChickletReferredPersonPrize::tapMe() {
    const TieInDataSource goal = *lastDataSource();
    if (!isIn<StateReached>())
        ModalMessage::Make(goal.getString("description"), goal.getMML("payout"));
    else if (!std::exchange(_claiming, true))
        claim(goal);
}

void ChickletReferredPersonPrize::claim(const TieInDataSource &goal) {
    // Holds its own copy of the goal, since the one in `tapMe` is gone when the answer arrives.
    // Both callbacks clear `_claiming`, so after a failure the prize can be tapped again.
    const auto collected = [this, goal](const auto &) {
        _claiming = false;
        ModalMessage::Make(LocalizationLoader::GetLocalized("Source.YOU_COLLECTED"), goal.getMML("payout"), true);
        toState<StateClaimed>();
    };
    ServerBase::ReferralRewardClaim(
        goal.getInt("who"), goal.getInt("id"),
        Asking::successOrMessage(*this, collected, [this](const auto &) { _claiming = false; }));
}
