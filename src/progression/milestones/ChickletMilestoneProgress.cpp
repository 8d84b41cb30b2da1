/*
 * Shows one target of a track and claims it. `process` picks the state from the row's data and
 * subscribes to the player's row, which later brings the check mark. A tap leads from `StateReady`
 * to `StateLoading`; from there the row's update moves the cell to `StateDisplay`, or a failed
 * claim takes it back to `StateReady`.
 */
#include "progression/milestones/ChickletMilestoneProgress.h"

#include "core/creation/Content.h"
#include "core/values/Formatting.h"
#include "data/markup/Expressions.h"
#include "data/markup/tokens/MarrowenMLLeaf.h"
#include "data/rows/MarrowenRow.h"
#include "data/tables/LocalizationLoader.h"
#include "engine/object/Register.h"
#include "engine/services/UsageAnalytics.h"
#include "engine/text/Text.h"
#include "postgame/payouts/ModalItemReceived.h"
#include "postgame/payouts/PayoutHold.h"
#include "progression/milestones/RewardMilestones.h"
#include "ui/dialogs/ModalMessage.h"

using namespace engine;

REGISTER(ChickletMilestoneProgress, MonoChicklet) {
    field("_amountRequired", &ChickletMilestoneProgress::_amountRequired).required();
    field("_collectible", &ChickletMilestoneProgress::_collectible).required();
    field("_checkMark", &ChickletMilestoneProgress::_checkMark).required();
    method("tapClaim", &ChickletMilestoneProgress::tapClaim);
    state<StateReady>("StateReady");
    state<StateLoading>("StateLoading");
    state<StateDisplay>("StateDisplay");
}

TieInDataSource ChickletMilestoneProgress::process(TieInDataSource d) {
    _type = d.getInt("milestoneType");
    _target = d.getInt("target");
    // Only the first token of the payout is shown as "reward"; without one the field stays as it
    // came.
    if (const auto reward = Helpers::FirstToken(d.getMML("payout")))
        d.set("reward", MarrowenML::Make(ValueList{reward->asArray()}));
    _amountRequired->setText("x" + Helpers::Grouped(_target));
    Helpers::SetContent(_collectible, d.getString("collectible"));

    // Cleared first, since the cell may have shown a claimed target before.
    _checkMark->object().setActive(false);
    if (d.getBool("claimed"))
        setToDisplay();
    else if (d.getFloat("goal") <= d.getFloat("current"))
        toState<StateReady>();
    else
        toState<StateDisplay>();
    _rowUpdates =
        RewardMilestones::OwnRow(_type)->onUpdate.add(this, [this](const auto &row) { rewardMilestoneUpdate(*row); });
    return d;
}

// The row holds only the highest claim, which covers the targets below it: a "last_claim" of 50
// checks 20 and 50, but not 100.
void ChickletMilestoneProgress::rewardMilestoneUpdate(const MarrowenRow &row) {
    if (row.getInt("last_claim") >= _target)
        setToDisplay();
}

void ChickletMilestoneProgress::setToDisplay() {
    toState<StateDisplay>();
    _checkMark->object().setActive(true);
    _checkMark->object().toFront();
}

void ChickletMilestoneProgress::tapClaim() {
    // The first tap leaves `StateReady` at once, so a second tap can't send the claim again.
    if (!isIn<StateReady>())
        return;
    toState<StateLoading>();
    const PayoutHold hold;
    // What was paid is shown even when the cell has gone meanwhile.
    const auto afterClaim = [hold, cell = Ref<ChickletMilestoneProgress>(this)](const ServerRequest::Ref &answer) {
        if (const auto paid = Helpers::GetMML(answer->parsed()["paidout"]); paid && answer->succeeded()) {
            hold.present(paid);
            return;
        }
        // A success without "paidout" comes here too. It releases the hold and leaves the state to
        // the row's update.
        hold.release(); // a refusal brings the true rows
        if (cell && !answer->succeeded())
            cell->afterFailedClaim();
    };
    // When nothing was sent, the hold and the loading state are undone right here.
    if (RewardMilestones::RewardMilestonesClaim(_type, _target, afterClaim, true) != RewardMilestones::Sent) {
        hold.release();
        afterFailedClaim();
    }
}

// The claim of a higher target, or the letter at the event's end, may have paid this one meanwhile.
void ChickletMilestoneProgress::afterFailedClaim() {
    // If the row's update has already set the check mark, the failure neither reopens the button
    // nor shows a message.
    if (!isIn<StateLoading>())
        return;
    toState<StateReady>();
    ModalMessage::Make(LocalizationLoader::GetLocalized("Source.SOMETHING_WENT_WRONG"));
}

void ChickletMilestoneProgress::reportPrizeClaim(int rewardLevel) {
    Service<UsageAnalytics>::get().log("event_reward_claim",
                                       {{"event_type", "Single Item Collection"}, {"reward_tier", rewardLevel}});
}
