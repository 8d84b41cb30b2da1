#pragma once

#include <memory>
#include <optional>

class MarrowenMLNode;
class RewardMilestones;
class TypeRow;

// One step of a reward track: a row of "reward_milestone_targets", owned by its `RewardMilestones`. It has one target,
// or with "loop_target" a target every so many points.
class Milestone {
public:
    // From where a question looks along the track.
    enum class BasedOn { LastClaimed, CurrentProgress };

    Milestone(RewardMilestones &track, const std::shared_ptr<TypeRow> &type);

    RewardMilestones &rewardMilestones() const { return _rewardMilestones; }
    const std::shared_ptr<TypeRow> &type() const { return _type; }
    const std::shared_ptr<MarrowenMLNode> &payout() const { return _payout; }
    int target() const { return _target; }         // the first
    int loopTarget() const { return _loopTarget; } // 0 when it doesn't repeat

    // The first of its targets above the progress, and the last at or below it. Neither looks at "target_max".
    std::optional<int> getNextTarget(int givenProgress) const;
    std::optional<int> getPreviousTarget(int givenProgress) const;
    int getClaimCountBeforeAndAt(int givenProgress) const;

    int basedOnValue(BasedOn basedOn) const;
    std::optional<int> getNextTarget(BasedOn basedOn) const { return getNextTarget(basedOnValue(basedOn)); }
    std::optional<int> getPreviousTarget(BasedOn basedOn) const { return getPreviousTarget(basedOnValue(basedOn)); }
    int getClaimCount(BasedOn basedOn) const { return getClaimCountBeforeAndAt(basedOnValue(basedOn)); }

    bool hasMadeAllClaims() const;
    bool isClaimable() const;

private:
    RewardMilestones &_rewardMilestones;
    std::shared_ptr<TypeRow> _type;
    int _target;
    int _loopTarget;
    std::shared_ptr<MarrowenMLNode> _payout;
};
