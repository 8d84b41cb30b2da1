/*
 * Turns the progress of a track into a number and a suffix, by the chosen display. `process` reads
 * the display and the track's id, and `init` starts to follow the track. `handleProgress` then
 * picks the figures, which reach the text through `show`, `showStretch` or `overrideProgress`.
 */
#include "progression/milestones/RewardMilestonePolishingTextTween.h"

#include "core/values/Formatting.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/tables/TypeRow.h"
#include "engine/object/Register.h"
#include "engine/value/Convert.h"
#include "progression/milestones/RewardMilestones.h"
#include "ui/text/PolishingTextTween.h"

using namespace engine;
using BasedOn = RewardMilestones::BasedOn;

REGISTER(RewardMilestonePolishingTextTween, RewardMilestoneView) {
    field("_text", &RewardMilestonePolishingTextTween::_text).required();
    field("_progressDisplay", &RewardMilestonePolishingTextTween::_progressDisplay);
}

void RewardMilestonePolishingTextTween::process(const Value &data) {
    if (!data.isMap())
        return;
    // Set before `init`, so that the track is followed with the right display. Without the key the
    // earlier choice stays.
    if (data.map().has("_display"))
        _progressDisplay = ProgressDisplay(convert::toInt32(data["_display"]));
    init(convert::toInt32(data["_reward_milestone"]), true);
}

void RewardMilestonePolishingTextTween::init(int rewardMilestoneId, bool listenForChanges) {
    follow(std::make_shared<RewardMilestones>(rewardMilestoneId), listenForChanges);
}

// Changes the number alone; the suffix isn't touched here.
void RewardMilestonePolishingTextTween::overrideProgress(double progress) {
    _text->setValue(progress);
}

void RewardMilestonePolishingTextTween::handleProgress() {
    // Without a track, or with an id that has no type, the text is left as it is.
    if (!_rm || !_rm->type())
        return;
    const double progress = _rm->progressML()->progressHuman();
    const int end = _rm->finalTarget();
    switch (_progressDisplay) {
    case ProgressDisplay::Progress:
        return show(progress, " / " + Helpers::Grouped(end));
    case ProgressDisplay::BasedOnProgress:
        return showStretch(_rm->basedOnValue(BasedOn::CurrentProgress), " / ");
    case ProgressDisplay::ProgressPercent:
        return show(end == 0 ? 0 : progress / end, "%");
    case ProgressDisplay::ProgressPercentMilestone:
        return show(percentToMilestoneAhead(), "%");
    case ProgressDisplay::TargetNextMilestone:
        return overrideProgress(targetAhead().value_or(0));
    // The index counts from 0, the shown place from 1.
    case ProgressDisplay::CountNextMilestone:
        if (const Milestone *ahead = _rm->getNextMilestone(BasedOn::CurrentProgress))
            return overrideProgress(_rm->getMilestoneIndex(ahead->type()->id()) + 1);
        return _text->forceRawText("∞");
    case ProgressDisplay::BasedOnLastClaim:
        return showStretch(_rm->lastClaim(), "/");
    }
}

void RewardMilestonePolishingTextTween::show(double value, std::string suffix) {
    _text->setText("", std::move(suffix));
    _text->setValue(value);
}

// The progress into the stretch between the two targets around that point, and its length.
void RewardMilestonePolishingTextTween::showStretch(int from, std::string_view separator) {
    // With targets 20 and 40 and a last claim of 20, a progress of 47 shows 27 of 20: the start
    // depends on `from`, the number on the current progress. Below the first target the stretch
    // starts at 0. The text is switched on again once there is a next target.
    const auto next = _rm->getNextTarget(from);
    _text->object().setActive(next.has_value());
    if (!next)
        return;
    const int previous = _rm->getPreviousTarget(from).value_or(0);
    show(_rm->currentProgress() - float(previous), std::string(separator) + Helpers::Grouped(*next - previous));
}

// The first unclaimed target of the milestone that the progress is heading for.
std::optional<int> RewardMilestonePolishingTextTween::targetAhead() const {
    // The milestone is chosen by progress, but its target by the last claim. If it repeats every
    // 10 from 10, with 10 claimed and a progress of 35, the result is 20, not 40.
    const Milestone *ahead = _rm->getNextMilestone(BasedOn::CurrentProgress);
    return ahead ? ahead->getNextTarget(BasedOn::LastClaimed) : std::nullopt;
}

double RewardMilestonePolishingTextTween::percentToMilestoneAhead() const {
    const auto from = _rm->getNextTarget(BasedOn::LastClaimed), to = targetAhead();
    // From 20 to 60, a progress of 30 gives 10 / 40 * 100 = 25. Equal targets give 0 instead of a
    // division by zero, as does a missing one.
    return from && to && from != to ? (_rm->progressML()->progressHuman() - *from) / (*to - *from) * 100 : 0;
}
