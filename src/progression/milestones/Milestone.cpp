/*
 * Works out the targets of one step by arithmetic on a progress, which is either given or asked of
 * its track.
 */
#include "progression/milestones/Milestone.h"

#include "data/tables/TypeRow.h"
#include "progression/milestones/RewardMilestones.h"

Milestone::Milestone(RewardMilestones &track, const std::shared_ptr<TypeRow> &type)
    : _rewardMilestones(track),
      _type(type),
      _target(type->getInt("target")),
      _loopTarget(type->getInt("loop_target")),
      _payout(type->getMML("payout")) {}

// With target 10 and loop 5, a progress of 22 gives 12 / 5 + 1 = 3, for 10, 15 and 20. The next
// target is then 25 and the previous 20.
int Milestone::getClaimCountBeforeAndAt(int givenProgress) const {
    if (givenProgress < _target)
        return 0;
    return _loopTarget > 0 ? (givenProgress - _target) / _loopTarget + 1 : 1;
}

std::optional<int> Milestone::getNextTarget(int givenProgress) const {
    if (_loopTarget <= 0 && givenProgress >= _target)
        return {};
    return _target + getClaimCountBeforeAndAt(givenProgress) * _loopTarget;
}

std::optional<int> Milestone::getPreviousTarget(int givenProgress) const {
    if (givenProgress < _target)
        return {};
    return _target + (getClaimCountBeforeAndAt(givenProgress) - 1) * _loopTarget;
}

int Milestone::basedOnValue(BasedOn basedOn) const {
    return _rewardMilestones.basedOnValue(basedOn);
}

// "target_max" itself can still be claimed; 0 sets no limit.
bool Milestone::hasMadeAllClaims() const {
    const auto next = getNextTarget(BasedOn::LastClaimed);
    const int highest = _type->getInt("target_max");
    return !next || (highest > 0 && *next > highest);
}

// The first test also ensures that there is a next target to dereference.
bool Milestone::isClaimable() const {
    return !hasMadeAllClaims() && _rewardMilestones.currentProgress() >= float(*getNextTarget(BasedOn::LastClaimed));
}
