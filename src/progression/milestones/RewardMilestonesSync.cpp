/*
 * Finds out whether the next target of a running event's reward track is reached, and tells
 * listeners when that changes. At its start the component makes a dispatcher for each running
 * event with a track, then answers the requests that came earlier. A dispatcher listens to the
 * track's progress and asks `Info` anew each time, which works from the target rows and the last
 * claim. `RewardList` lays the same rows out one by one.
 */
#include "progression/milestones/RewardMilestonesSync.h"

#include "data/markup/MarrowenMLNode.h"
#include "data/tables/TypeSelect.h"
#include "engine/object/Register.h"
#include "engine/value/Convert.h"
#include "events/schedule/EventSync.h"
#include "progression/milestones/RewardMilestones.h"

using namespace engine;

REGISTER(RewardMilestonesSync, Component) {}

namespace {

// 0 for a row that doesn't repeat.
int stepOf(const TypeRow &target) {
    const auto track = TypeSelect::Select("reward_milestones", target.getInt("reward_milestone"));
    return track && target.getInt("looping") == 1 ? std::max(track->getInt("loop_modulus"), 0) : 0;
}

int lastClaimOf(int trackId) {
    return RewardMilestones::OwnRow(trackId)->getInt("last_claim");
}

} // namespace

void RewardMilestonesSync::started() {
    for (const auto &event : object().component<EventSync>()->events())
        if (const int track = event->type() ? event->type()->getInt("reward_milestones") : 0;
            track > 0 && event->running())
            _dispatchers.push_back(std::make_shared<RewardMilestoneDispatcher>(track));
    // Set first, so that a callback which asks for another track is answered at once and not
    // queued in a list that nobody runs again.
    _gotRewards = true;
    for (const auto &request : std::exchange(getDispatcher, {}))
        request();
}

void RewardMilestonesSync::destroyed() {
    // Callers may still hold a dispatcher, so its expression is stopped here and not left to the
    // end of its life.
    for (const Dispatcher &dispatcher : _dispatchers)
        dispatcher->dispose();
}

RewardMilestonesSync::Dispatcher RewardMilestonesSync::find(int rewardMilestoneId) const {
    const auto found =
        std::ranges::find(_dispatchers, rewardMilestoneId, &RewardMilestoneDispatcher::_rewardMilestoneId);
    return found == _dispatchers.end() ? nullptr : *found;
}

void RewardMilestonesSync::getRewardMilestoneDispatcher(int rewardMilestoneId,
                                                        std::function<void(Dispatcher)> callback) {
    if (_gotRewards)
        callback(find(rewardMilestoneId));
    else
        getDispatcher.push_back([=, this] { callback(find(rewardMilestoneId)); });
}

bool RewardMilestonesSync::getRewardMilestoneClaimable(int rewardMilestoneId) const {
    const Dispatcher dispatcher = find(rewardMilestoneId);
    return dispatcher && dispatcher->_isReadyForClaim;
}

void RewardMilestonesSync::forceUpdateClaimed() {
    for (const Dispatcher &dispatcher : _dispatchers)
        dispatcher->forceUpdate();
}

RewardMilestonesSync::RewardMilestoneInfo RewardMilestonesSync::Info(int rewardMilestoneTypeId) {
    const int lastClaim = lastClaimOf(rewardMilestoneTypeId);
    RewardMilestoneInfo info;
    for (const auto &row : RewardMilestones::TargetRows(rewardMilestoneTypeId)) {
        const int first = row->getInt("target"), step = stepOf(*row);
        const bool hasLooped = step > 0 && first <= lastClaim;
        // With a first target of 10, a step of 5 and a last claim of 22, the row has reached 22 -
        // 12 % 5 = 20 and goes on to 25. A row that hasn't looped has its first target in both,
        // and the tests below decide which side it is on. Of equal targets the earlier row stays.
        const int reached = hasLooped ? lastClaim - (lastClaim - first) % step : first;
        const int next = hasLooped ? reached + step : first;
        if (reached <= lastClaim && (!info.current || reached > info.currentTarget))
            std::tie(info.current, info.currentTarget) = std::pair(row, reached);
        if (next > lastClaim && (!info.next || next < info.nextTarget))
            std::tie(info.next, info.nextTarget) = std::pair(row, next);
    }

    const auto track = TypeSelect::Select("reward_milestones", rewardMilestoneTypeId);
    info.progressML = track ? track->getMML("progress_ml") : MarrowenML::Make(ValueList());
    const double progress = info.progressML->progress(), sinceClaim = progress - info.currentTarget;
    const int way = info.nextTarget - info.currentTarget;
    // With no target left, `nextTarget` is 0 and the way isn't positive; the shares then stay 0,
    // and `isReadyForClaim` says no.
    if (way >= 1) {
        info.progressHumanPercent = float(sinceClaim) / float(way);
        info.totalProgressHumanPercent = float(progress) / float(info.nextTarget);
    }
    info.progressHumanText = convert::toText(sinceClaim) + "/" + std::to_string(way);
    info.totalProgressHumanText = convert::toText(progress) + "/" + std::to_string(info.nextTarget);
    return info;
}

std::vector<RewardMilestonesSync::Reward> RewardMilestonesSync::RewardList(int rewardMilestoneTypeId,
                                                                           int lookAheadLoops) {
    const int lastClaim = lastClaimOf(rewardMilestoneTypeId);
    RewardMilestones::TypeRows rows = RewardMilestones::TargetRows(rewardMilestoneTypeId);
    std::vector<Reward> rewards;
    bool allClaimed = true;
    // Each pass goes one repetition further. One row at 10 with step 10, a last claim of 20 and
    // one loop of look-ahead give 10, 20, 30 and 40: the passes with 30 and 40 each count the
    // look-ahead down, from 1 to -1. The list follows the passes, so it isn't sorted by target.
    for (int pass = 0; !rows.empty() && (allClaimed || lookAheadLoops >= 0); ++pass) {
        for (const auto &row : rows) {
            const int target = row->getInt("target") + pass * stepOf(*row);
            rewards.push_back({row, target, target <= lastClaim});
            allClaimed &= target <= lastClaim;
        }
        if (!allClaimed)
            --lookAheadLoops;
        // Only repeating rows go on. Their step is at least 1, so they pass the last claim at some
        // point and the loop ends.
        std::erase_if(rows, [](const auto &row) { return stepOf(*row) == 0; });
    }
    return rewards;
}

TieInDataSource RewardMilestonesSync::Reward::dataSource() const {
    TieInDataSource data(reward);
    data.set("ml", reward->getMML("payout"));
    // For a repetition the row's own target is still the first one.
    data.set("real_target", target);
    data.set("claimed", claimed);
    return data;
}

// --- One track ---

RewardMilestonesSync::RewardMilestoneDispatcher::RewardMilestoneDispatcher(int rewardMilestoneId)
    : _rewardMilestoneId(rewardMilestoneId),
      _ml(Info(rewardMilestoneId).progressML),
      _isReadyForClaim(isReadyForClaim()),
      _progress(_ml->onProgress.add(nobody, [this](const auto &) { updateProgress(); })) {
    // Done last, when the first state is stored and the subscription stands.
    _ml->activateEvents(0);
}

bool RewardMilestonesSync::RewardMilestoneDispatcher::isReadyForClaim() const {
    return Info(_rewardMilestoneId).progressHumanPercent >= 1;
}

void RewardMilestonesSync::RewardMilestoneDispatcher::updateProgress() {
    if (isReadyForClaim() != _isReadyForClaim)
        forceUpdate();
}

void RewardMilestonesSync::RewardMilestoneDispatcher::forceUpdate() {
    // Stored before the event, so a listener that calls `getRewardMilestoneClaimable` gets the new
    // answer.
    _isReadyForClaim = isReadyForClaim();
    onClaimedUpdated.raise(_isReadyForClaim);
}

void RewardMilestonesSync::RewardMilestoneDispatcher::dispose() {
    _ml->dispose();
}
