/*
 * Turns the progress of a track into a fill, by the chosen display. `init` takes the track and
 * perhaps one of its milestones, `handleProgress` asks `share` for the fill, and `overrideFill`
 * hands it to the bar.
 */
#include "progression/milestones/RewardMilestoneProgressBar.h"

#include "engine/object/Register.h"
#include "engine/value/Convert.h"
#include "progression/milestones/RewardMilestones.h"
#include "ui/animation/PolishingImageFill.h"

using namespace engine;
using BasedOn = RewardMilestones::BasedOn;

REGISTER(RewardMilestoneProgressBar, RewardMilestoneView) {
    field("_fillBar", &RewardMilestoneProgressBar::_fillBar);
    field("_progressDisplay", &RewardMilestoneProgressBar::_progressDisplay);
}

void RewardMilestoneProgressBar::process(const Value &data) {
    if (!data.isMap())
        return;
    if (data.map().has("_display"))
        _progressDisplay = ProgressDisplay(convert::toInt32(data["_display"]));
    init(convert::toInt32(data["_reward_milestone"]), -1, true);
}

void RewardMilestoneProgressBar::init(int rewardMilestonesTypeId, int milestoneTypeId, bool listenForProgress) {
    const auto track = RewardMilestones::GetRewardMilestones(rewardMilestonesTypeId);
    // A plain pointer into the track, so it must be replaced together with the track that `follow`
    // takes.
    _milestone = track->getMilestone(milestoneTypeId);
    follow(track, listenForProgress);
}

void RewardMilestoneProgressBar::handleProgress() {
    if (_rm)
        overrideFill(share(), nullptr);
}

// Without a bar the callback runs at once, so that a caller who waits for the fill still goes on.
void RewardMilestoneProgressBar::overrideFill(float fill, Callback callback) {
    if (_fillBar)
        _fillBar->setValue(fill, std::move(callback));
    else if (callback)
        callback();
}

void RewardMilestoneProgressBar::resetFill(const Callback &callback) {
    if (_fillBar)
        _fillBar->resetFill(callback);
    else if (callback)
        callback();
}

float RewardMilestoneProgressBar::share() const {
    switch (_progressDisplay) {
    case ProgressDisplay::MilestonesProgress:
        return _rm->finalTarget() == 0 ? 0 : _rm->currentProgress() / float(_rm->finalTarget());
    case ProgressDisplay::BasedOnLastClaim:
        return shareOfStretch(_rm->lastClaim());
    case ProgressDisplay::BasedOnCurrentProgress:
        return _milestone ? shareBefore(*_milestone) : shareOfStretch(_rm->basedOnValue(BasedOn::CurrentProgress));
    case ProgressDisplay::MilestoneClaimed:
        return _milestone && _milestone->getClaimCount(BasedOn::LastClaimed) > 0 ? 1 : 0;
    case ProgressDisplay::None:
        break;
    }
    return 0;
}

// How far the progress has come between the two targets around that point.
float RewardMilestoneProgressBar::shareOfStretch(int from) const {
    // No next target means full if one lies behind, and empty if the track has none at all.
    const auto next = _rm->getNextTarget(from), previous = _rm->getPreviousTarget(from);
    if (!next)
        return previous ? 1 : 0;
    const int start = previous.value_or(0);
    // From 20 to 40, a progress of 25 gives 0.25. After a last claim of 20, a progress of 47 would
    // give 1.35, hence the clamp.
    return *next == start ? 0 : std::clamp((_rm->currentProgress() - float(start)) / float(*next - start), 0.f, 1.f);
}

// Full once a single target is reached; empty once a repeating one has passed its first.
float RewardMilestoneProgressBar::shareBefore(const Milestone &milestone) const {
    const int progress = _rm->basedOnValue(BasedOn::CurrentProgress);
    const auto own = milestone.getNextTarget(progress);
    if (!own)
        return 1;
    if (milestone.getPreviousTarget(progress))
        return 0;
    // Before its first target a repeating milestone is full or empty: with target 100 and loop 20
    // it is full from 80 on.
    if (milestone.loopTarget() != 0)
        return progress + milestone.loopTarget() >= milestone.target() ? 1 : 0;
    // Only the stretch to the track's next target fills in part. With targets 20, 40 and 60 and a
    // progress of 25, 40 has 0.25 and 60 has 0.
    return own == _rm->getNextTarget(progress) ? shareOfStretch(progress) : 0;
}
