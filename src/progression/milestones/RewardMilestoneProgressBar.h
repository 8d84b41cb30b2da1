#pragma once

#include "progression/milestones/RewardMilestoneView.h"

class Milestone;
class PolishingImageFill;

// Shows the progress of a reward track, or towards one of its milestones, as a bar that fills.
class RewardMilestoneProgressBar : public RewardMilestoneView {
    REGISTERED;

public:
    using Callback = std::function<void()>;
    enum class ProgressDisplay {
        None,
        MilestonesProgress,     // to the end of the track
        BasedOnLastClaim,       // from the last claim to the next
        BasedOnCurrentProgress, // between the targets around the progress; or the stretch before its milestone
        MilestoneClaimed,       // full once its milestone was claimed
    };

    void process(const engine::Value &data) override;
    void init(int rewardMilestonesTypeId, int milestoneTypeId, bool listenForProgress); // -1 for no milestone
    void handleProgress() override;

    void animateToFull(Callback callback) { overrideFill(1, std::move(callback)); }
    void overrideFill(float fill, Callback callback);
    void resetFill(const Callback &callback);

private:
    float share() const;
    float shareOfStretch(int from) const;
    float shareBefore(const Milestone &milestone) const;

    engine::Ref<PolishingImageFill> _fillBar; // optional
    ProgressDisplay _progressDisplay = ProgressDisplay::None;
    const Milestone *_milestone = nullptr; // of the track that it holds
};
