/*
 * Answers what a player has reached and can claim along a ladder of targets, and sends the claims
 * to the server. The constructor reads the track's row and its two expressions, subscribes to them
 * and to the owner's row, and builds the sorted ladder. Queries then walk that ladder from a given
 * number, the live progress or the last claim. The milestone pointers they give point into the
 * ladder, so they hold only as long as the track lives.
 */
#include "progression/milestones/RewardMilestones.h"

#include "core/contexts/Game.h"
#include "data/markup/Expressions.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/User.h"
#include "data/tables/TypeSelect.h"
#include "engine/base/Static.h"
#include "engine/value/Convert.h"
#include "server/commands/ClaimParameters.h"
#include "server/commands/catalogue/EventCommands.h"

#include <climits>
#include <map>

using namespace engine;

namespace {

Static<std::map<int, std::shared_ptr<RewardMilestones>>> _Cache;

// Gives an empty expression for a missing track, so that `_reqML` and `_progressML` need no null
// checks, not even in the destructor.
MarrowenML::Node expression(const std::shared_ptr<TypeRow> &track, std::string_view column) {
    return track ? track->getMML(column) : MarrowenML::Make(ValueList());
}

} // namespace

// Members are initialised in the order of the header, and some need earlier ones: `OwnRow` takes
// `_who`, and `lastClaim()` reads `_rewardMilestoneRow`. Moving a declaration can break this.
RewardMilestones::RewardMilestones(int id, const std::shared_ptr<MarrowenObject> &who)
    : _id(id),
      _who(who ? who : Game::Me()),
      _type(TypeSelect::Select("reward_milestones", id)),
      _rewardMilestoneRow(OwnRow(id, _who)),
      _reqML(expression(_type, "req_ml")),
      _progressML(expression(_type, "progress_ml")),
      _lastClaim(lastClaim()) {
    if (!_type)
        return;
    _progressML->activateEvents(0);
    _reqML->activateEvents(0);
    _subscriptions.push_back(
        _rewardMilestoneRow->onUpdate.add(nobody, [this](const auto &) { rewardMilestoneRowUpdated(); }));
    _subscriptions.push_back(_progressML->onProgress.add(nobody, [this](const auto &) { onProgressMLProgress(); }));
    _subscriptions.push_back(_reqML->onProgress.add(nobody, [this](const auto &) { onAvailabilityUpdated.raise(); }));

    _displayContent = _type->getJsonDictionary("display_content").map();
    if (_displayContent.has("sprite"))
        _sprite = convert::toText(_displayContent["sprite"]);
    else if (const auto counted = Helpers::FirstToken(_progressML))
        _sprite = Helpers::GetSprite(*counted);
    createMilestoneList();
}

RewardMilestones::~RewardMilestones() {
    stopListening();
}

std::shared_ptr<RewardMilestones> RewardMilestones::GetRewardMilestones(int id) {
    // A reference into the map, so the assignment below replaces the entry. Whoever still holds
    // the former player's track keeps that one.
    std::shared_ptr<RewardMilestones> &track = (*_Cache)[id];
    if (!track || track->_who != Game::Me()) { // somebody else may have signed in
        track = std::make_shared<RewardMilestones>(id);
        track->disableDisposal();
    }
    return track;
}

void RewardMilestones::dispose() {
    if (!_disableDisposal)
        stopListening();
}

void RewardMilestones::stopListening() {
    // The destructor comes here past the disposal flag, so a shared track also lets go of its
    // expressions once its last holder is gone.
    _subscriptions.clear();
    _progressML->dispose();
    _reqML->dispose();
}

std::shared_ptr<MarrowenRow> RewardMilestones::OwnRow(int id, const std::shared_ptr<MarrowenObject> &who) {
    return (who ? who : Game::Me())->getRowSet("reward_milestones")->getOrCreate({id});
}

RewardMilestones::TypeRows RewardMilestones::TargetRows(int id) {
    const auto targets = TypeSelect::Select("reward_milestone_targets");
    return targets ? targets->where("reward_milestone", "=", id)->rows() : TypeRows();
}

ValueList RewardMilestones::targetGroups() const {
    ValueList groups;
    if (_type)
        for (const Value &group : _type->getJsonList("target_overrides").list())
            groups.add(convert::toText(group));
    // Overrides replace the track's own id: with 7 and 8 listed, track 5 has only the targets of 7
    // and 8, unless 5 is listed too.
    if (groups.empty())
        groups.add(std::to_string(_id));
    return groups;
}

void RewardMilestones::createMilestoneList() {
    // `getLastMilestone`, `finalTarget` and `fill` rely on the order by first target. A deque
    // keeps its elements in place while it grows at the end, so pointers to milestones stay good.
    if (const auto targets = TypeSelect::Select("reward_milestone_targets"))
        for (const auto &row : targets->whereIn("reward_milestone", targetGroups())->sort("target"))
            _milestones.emplace_back(*this, row);
    // Filled before the first event, so that what is claimable from the beginning isn't announced
    // as newly reached.
    _claimableMilestones = findClaimable();
}

bool RewardMilestones::isActive() const {
    return _type && _type->getInt("active") == 1;
}

bool RewardMilestones::isAvailable() const {
    return isActive() && _reqML->canAfford();
}

int RewardMilestones::lastClaim() const {
    return _rewardMilestoneRow->getInt("last_claim");
}

float RewardMilestones::currentProgress() const {
    return float(_progressML->progressHuman());
}

int RewardMilestones::basedOnValue(BasedOn basedOn) const {
    // The cast cuts the fraction off: progress 29.9 counts as 29, so a target of 30 is still
    // ahead.
    return basedOn == BasedOn::LastClaimed ? lastClaim() : int(currentProgress());
}

// --- The ladder ---

const Milestone *RewardMilestones::getMilestone(int typeId) const {
    const int index = getMilestoneIndex(typeId);
    return index < 0 ? nullptr : &_milestones[std::size_t(index)];
}

int RewardMilestones::getMilestoneIndex(int typeId) const {
    const auto found = std::ranges::find(_milestones, typeId, [](const Milestone &one) { return one.type()->id(); });
    return found == _milestones.end() ? -1 : int(found - _milestones.begin());
}

RewardMilestoneState RewardMilestones::milestoneState(const Milestone &milestone) const {
    if (milestone.isClaimable())
        return RewardMilestoneState::Claimable;
    return milestone.getClaimCount(BasedOn::LastClaimed) > 0 ? RewardMilestoneState::Claimed
                                                             : RewardMilestoneState::Locked;
}

const Milestone *RewardMilestones::getNextMilestone(int givenProgress) const {
    // Milestones without a next target must be left out first: an empty optional compares less
    // than any number and would win the minimum.
    const Milestones ahead = milestonesUpcomingBeyond(givenProgress);
    const auto nextTarget = [=](const Milestone *one) { return one->getNextTarget(givenProgress); };
    return ahead.empty() ? nullptr : std::ranges::min(ahead, {}, nextTarget);
}

const Milestone *RewardMilestones::getPreviousMilestone(int givenProgress) const {
    const auto previousTarget = [=](const Milestone &one) { return one.getPreviousTarget(givenProgress); };
    // Here an empty optional loses by itself, so no filter is needed. The test below asks for
    // presence, so a previous target of 0 counts.
    const auto last = std::ranges::max_element(_milestones, {}, previousTarget);
    return last != _milestones.end() && previousTarget(*last) ? &*last : nullptr;
}

std::optional<int> RewardMilestones::getNextTarget(int givenProgress) const {
    const Milestone *next = getNextMilestone(givenProgress);
    return next ? next->getNextTarget(givenProgress) : std::nullopt;
}

std::optional<int> RewardMilestones::getPreviousTarget(int givenProgress) const {
    const Milestone *previous = getPreviousMilestone(givenProgress);
    return previous ? previous->getPreviousTarget(givenProgress) : std::nullopt;
}

int RewardMilestones::finalTarget() const {
    return _milestones.empty() ? 0 : _milestones.back().getNextTarget(BasedOn::LastClaimed).value_or(0);
}

RewardMilestones::Milestones RewardMilestones::milestonesUpcomingBeyond(int givenProgress) const {
    Milestones ahead;
    for (const Milestone &milestone : _milestones)
        if (milestone.getNextTarget(givenProgress))
            ahead.push_back(&milestone);
    return ahead;
}

RewardMilestones::Milestones RewardMilestones::getMilestonesInRange(int minTarget, int maxTarget) const {
    return stepsAfter(minTarget, maxTarget, INT_MAX);
}

RewardMilestones::Milestones RewardMilestones::getMilestonesStartingFrom(int givenProgress, int count) const {
    return stepsAfter(givenProgress, INT_MAX, count);
}

RewardMilestones::Milestones RewardMilestones::stepsAfter(int progress, int maxTarget, int count) const {
    Milestones steps;
    // Each target found becomes the progress for the next search. With targets 10 and 20, the
    // latter repeating by 10, a walk from 0 up to 40 gives 10, 20, 30 and 40, the last three from
    // one milestone. Two milestones on the same target give one step. A repeating milestone may
    // have no end, so `maxTarget` or `count` must stop the walk.
    while (std::ssize(steps) < count) {
        const Milestone *next = getNextMilestone(progress);
        if (!next || *next->getNextTarget(progress) > maxTarget)
            break;
        steps.push_back(next);
        progress = *next->getNextTarget(progress);
    }
    return steps;
}

float RewardMilestones::fill(ProgressMode fillMode) const {
    const float progress = currentProgress();
    // Finds the first milestone whose next target after the last claim is still ahead. Without
    // one, as on an empty ladder, the track counts as full, so the size divided by below is never
    // zero.
    const auto upcoming = std::ranges::find_if(_milestones, [&](const Milestone &one) {
        const auto next = one.getNextTarget(BasedOn::LastClaimed);
        return next && float(*next) > progress;
    });
    if (upcoming == _milestones.end())
        return 1;
    const Milestones passed = getMilestonesInRange(0, int(progress));
    const float shareOfOne = 1 / float(_milestones.size());
    const float share = float(passed.size()) * shareOfOne;
    if (fillMode == ProgressMode::PercentMilestone)
        return share;

    // Adds the part of the way to the next target. With targets 10, 20, 30 and 40 and progress 25,
    // two are passed: 0.5 plus 5/10 of a quarter makes 0.625, where `PercentMilestone` gives 0.5.
    const float low = passed.empty() ? 0 : float(passed.back()->target());
    const bool standsOnClaim = std::ranges::any_of(
        _claimableMilestones, [&](const Milestone *one) { return float(one->target()) == progress; });
    // If the claimable target it stands on is also the last one passed, both ends are equal, and
    // the test below avoids a division by zero.
    const float high = standsOnClaim ? progress : float(upcoming->target());
    return high == low ? share : share + (progress - low) / (high - low) * shareOfOne;
}

TieInDataSource RewardMilestones::dataSource() const {
    TieInDataSource track(_type);
    for (const auto &[key, value] : _displayContent)
        track.set(key, value);
    return track;
}

std::vector<TieInDataSource> RewardMilestones::dataSourceClamped(int minTarget, int maxTarget) const {
    std::vector<TieInDataSource> targets;
    for (const Milestone &milestone : _milestones) {
        if (milestone.target() < minTarget || (maxTarget != -1 && milestone.target() > maxTarget))
            continue;
        TieInDataSource &target = targets.emplace_back(milestone.type());
        target.set("reward_milestone_id", _id);
        target.merge(_displayContent["_targets_display"].deepCopy(), false);
    }
    return targets;
}

// --- Changes ---

RewardMilestones::Milestones RewardMilestones::findClaimable() const {
    Milestones claimable;
    for (const Milestone &milestone : _milestones)
        if (milestone.isClaimable())
            claimable.push_back(&milestone);
    return claimable;
}

void RewardMilestones::onProgressMLProgress() {
    // The new list is in place before anybody is told, so listeners already read it. Pointers can
    // be compared because the milestones don't move. A repeating milestone that stays claimable
    // between two events isn't announced again.
    const Milestones before = std::exchange(_claimableMilestones, findClaimable());
    TypeRows reached;
    for (const Milestone *milestone : _claimableMilestones)
        if (std::ranges::count(before, milestone) == 0)
            reached.push_back(milestone->type());
    if (!reached.empty())
        onClaimBecomeAvailable.raise(reached);
    onProgressUpdated.raise();
}

void RewardMilestones::rewardMilestoneRowUpdated() {
    // The row may also change in other columns; only a different last claim is told, and it is
    // stored before the event.
    if (std::exchange(_lastClaim, lastClaim()) != lastClaim())
        onLastClaimUpdated.raise();
}

// --- Claims ---

int RewardMilestones::GetLoopTarget(const TypeRow &data, int lastClaim) {
    const int first = data.getInt("target"), step = data.getInt("loop_target");
    // With a first target of 10 and a step of 5, a last claim of 17 gives 10 + (7 / 5 + 1) * 5 =
    // 20. Without a step the first target comes back even when it is claimed, so the caller must
    // know that something is open.
    return step < 1 || lastClaim < first ? first : first + ((lastClaim - first) / step + 1) * step;
}

RewardMilestones::ClaimCode RewardMilestones::checkClaim() const {
    if (!isActive())
        return Inactive;
    if (!_reqML->canAfford())
        return RequirementNotMet;
    const int claimed = lastClaim();
    // Takes the first milestone in the ladder that is unclaimed, repeats, or has a `target_max`
    // beyond the claim; only that one is compared with the progress.
    const auto open = std::ranges::find_if(_milestones, [=](const Milestone &one) {
        return one.target() > claimed || one.loopTarget() > 0 || one.type()->getInt("target_max") > claimed;
    });
    if (open == _milestones.end())
        return NothingLeft;
    return GetLoopTarget(*open->type(), claimed) > convert::toInt32(_progressML->progressHuman()) ? BelowTarget : Sent;
}

RewardMilestones::ClaimCode RewardMilestones::RewardMilestonesClaim(const std::vector<int> &milestoneIds, int target,
                                                                    ServerRequest::Callback callback,
                                                                    bool convertItems) {
    // Builds a track for this check alone, for the first id and the current player; it is gone at
    // the end of the line. The callback is dropped with any code but `Sent`.
    const ClaimCode code = milestoneIds.empty() ? NoTrack : RewardMilestones(milestoneIds.front()).checkClaim();
    if (code == Sent)
        ServerBase::RewardMilestoneClaim(milestoneIds, target, std::move(callback),
                                         Helpers::ServerAdditionalParameters(convertItems));
    return code;
}

RewardMilestones::ClaimCode RewardMilestones::RewardMilestonesClaim(int rewardMilestoneType, int target,
                                                                    ServerRequest::Callback callback,
                                                                    bool convertItems) {
    return RewardMilestonesClaim(std::vector{rewardMilestoneType}, target, std::move(callback), convertItems);
}

RewardMilestones::ClaimCode RewardMilestones::claim(int target, ServerRequest::Callback callback, bool convertItems,
                                                    std::vector<int> milestoneIds) const {
    // Comes before the availability, so an inactive track whose progress isn't met answers
    // `ProgressNotMet`. Unlike `checkClaim`, this doesn't look at the ladder.
    if (!_progressML->canAfford())
        return ProgressNotMet;
    if (!isAvailable())
        return isActive() ? RequirementNotMet : Inactive;
    milestoneIds.insert(milestoneIds.begin(), _id);
    ServerBase::RewardMilestoneClaim(milestoneIds, target, std::move(callback),
                                     Helpers::ServerAdditionalParameters(convertItems));
    return Sent;
}
