#pragma once

#include "progression/milestones/RewardMilestoneView.h"

#include <optional>

class PolishingTextTween;

// Shows the progress of a reward track as a number that counts.
class RewardMilestonePolishingTextTween : public RewardMilestoneView {
    REGISTERED;

public:
    enum class ProgressDisplay {
        Progress,                 // "37 / 100", to the end of the track
        BasedOnProgress,          // "7 / 20", between the targets around the progress; hidden past the last
        ProgressPercent,          // the fraction of the whole track, before a "%"
        ProgressPercentMilestone, // from the first unclaimed target to the one ahead, in percent
        TargetNextMilestone,      // the target ahead
        CountNextMilestone,       // its place on the ladder; "∞" past the last
        BasedOnLastClaim,         // "27/20", from the last claim to the next; hidden when all is claimed
    };

    void process(const engine::Value &data) override;
    void init(int rewardMilestoneId, bool listenForChanges);
    void handleProgress() override;
    void overrideProgress(double progress);
    const engine::Ref<PolishingTextTween> &text() const { return _text; }

private:
    void show(double value, std::string suffix);
    void showStretch(int from, std::string_view separator);
    double percentToMilestoneAhead() const;
    std::optional<int> targetAhead() const;

    engine::Ref<PolishingTextTween> _text;
    ProgressDisplay _progressDisplay = ProgressDisplay::Progress;
};
