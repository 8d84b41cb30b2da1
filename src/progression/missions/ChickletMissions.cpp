/*
 * Takes a mission's cell from its progress bar to the claimed reward through four states.
 * `process` reads the row, its goal and its payout, which `detectState` needs to choose the first
 * state. A met goal leads to the ready state, and `tapClaim` from there to the claiming state,
 * which sends the request and ends as claimed or goes back through `detectState`.
 */
#include "progression/missions/ChickletMissions.h"

#include "core/states/WhileIn.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/rows/MarrowenRow.h"
#include "engine/draw/Image.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "engine/ui/Button.h"
#include "postgame/payouts/PayoutHold.h"
#include "server/commands/catalogue/EventCommands.h"
#include "ui/dialogs/Asking.h"
#include "ui/rewards/GoalText.h"
#include "ui/sound/SoundPlayer.h"

using namespace engine;

// Enables the button on every entry, so it works again after a failed claim, for which `tapClaim`
// had disabled it.
struct ChickletMissions::StateReady : ParentState<ChickletMissions> {
    void enter(const ValueMap &) override { _m->_buttonClaim->setInteractable(true); }
};

struct ChickletMissions::StateInProgress : ParentState<ChickletMissions> {
    void enter(const ValueMap &) override {
        _m->_requires->onProgress.listen(this, [this](const auto &) { onProgress(); });
        // Fills the bar at once instead of waiting for the first change.
        onProgress();
    }

    void onProgress() {
        MarrowenML &goal = *_m->_requires;
        if (goal.progressPercent() == 1) {
            toState<StateReady>();
            return;
        }
        _m->_barForeground->setFillAmount(goal.progressPercentHuman());
        _m->_barText->setText(goalText(goal));
    }
};

struct ChickletMissions::StateClaiming : ParentState<ChickletMissions> {
    void enter(const ValueMap &) override {
        // The other notices stay open: who has done three missions taps three times.
        const auto afterClaim = Asking::orMessage(whileIn(*this, [this](const ServerRequest::Ref &request) {
            // After a failure the row and the goal decide anew, which leads back to the ready
            // state if the mission is still unclaimed and its goal met.
            request->succeeded() ? celebrate() : _m->detectState();
        }));
        const int type = _m->_row->getInt("type");
        // The key carries the mission's type, as in "mission 12", so claims of different missions
        // don't share one. The request captures the type and not the cell, which may be gone
        // before the answer comes.
        Asking::once("mission " + std::to_string(type), afterClaim, [type](const Asking::Answer &answered) {
            ServerBase::MissionClaim(type, [answered, hold = PayoutHold()](const auto &request) {
                // The hold is released after the answer has been handled, not before.
                answered(request);
                hold.release();
            });
        });
    }

    void celebrate() {
        SoundPlayer::PlaySound("Generic/Rise07");
        object().send("doAtoB");
        _m->onClaim.raise(_m->_payout);
        toState<StateClaimed>();
    }
};

REGISTER(ChickletMissions, MonoChicklet) {
    field("_barForeground", &ChickletMissions::_barForeground).required();
    field("_barText", &ChickletMissions::_barText).required();
    field("_buttonClaim", &ChickletMissions::_buttonClaim).required();
    method("tapClaim", &ChickletMissions::tapClaim);
    state<StateInProgress>("StateInProgress");
    state<StateReady>("StateReady");
    state<StateClaiming>("StateClaiming");
    state<StateClaimed>("StateClaimed");
}

TieInDataSource ChickletMissions::process(TieInDataSource mission) {
    _row = mission.marrowenRow();
    _requires = _row->type()->getMML("requires");
    _payout = _row->type()->getMML("payout");
    detectState();
    // A claim from an earlier opening of the board may still be under way.
    _rowUpdates = _row->onUpdate.add(this, [this](const auto &) {
        // While a claim is under way its answer decides, so a row update can't skip the
        // celebration.
        if (isIn<StateReady>())
            detectState();
    });
    return mission;
}

void ChickletMissions::detectState() {
    // Tested before the goal, because the goal of a claimed mission may still be met.
    if (_row->getInt("claimed") == 1)
        toState<StateClaimed>();
    else if (_requires->canAfford())
        toState<StateReady>();
    else
        toState<StateInProgress>();
}

void ChickletMissions::tapClaim() {
    // A second tap finds the claiming state and does nothing.
    if (!isIn<StateReady>())
        return;
    _buttonClaim->setInteractable(false);
    toState<StateClaiming>();
}
