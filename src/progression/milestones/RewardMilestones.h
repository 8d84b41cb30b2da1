#pragma once

#include "engine/base/Event.h"
#include "engine/value/ValueList.h"
#include "progression/milestones/Milestone.h"
#include "server/requests/ServerRequest.h"
#include "ui/binding/TieInDataSource.h"

#include <deque>

class MarrowenObject;

enum class RewardMilestoneState { Claimable, Claimed, Locked };

// A reward track: a progress value and a ladder of targets along it, each of which pays when it is claimed. The track
// is a row of "reward_milestones"; the owner's row of the same name holds the target that was claimed last. It follows
// both for as long as it lives, and all its answers are of the moment:
//
//     _track = std::make_unique<RewardMilestones>(id);
//     listen(_track->onProgressUpdated, [this] { show(_track->getNextTarget(BasedOn::LastClaimed)); });
//
// An id without a row gives a track without targets, which is never available.
class RewardMilestones {
public:
    using BasedOn = Milestone::BasedOn;
    using Milestones = std::vector<const Milestone *>;
    using TypeRows = std::vector<std::shared_ptr<TypeRow>>;
    enum class ProgressMode { PercentMilestoneRelative, PercentMilestone };
    // Only with `Sent` does a command go out, and the callback run.
    enum ClaimCode {
        Sent = 1,
        NoTrack = -1,
        ProgressNotMet = -2,
        Inactive = -3,
        NothingLeft = -4,
        BelowTarget = -5,
        RequirementNotMet = -6,
    };

    explicit RewardMilestones(int id, const std::shared_ptr<MarrowenObject> &who = nullptr); // by default the player's
    RewardMilestones(const RewardMilestones &) = delete;
    ~RewardMilestones();
    // The player's track that all share. It can't be disposed.
    static std::shared_ptr<RewardMilestones> GetRewardMilestones(int id);
    void dispose(); // no more events
    void disableDisposal() { _disableDisposal = true; }

    int id() const { return _id; }
    const std::shared_ptr<TypeRow> &type() const { return _type; }
    const std::shared_ptr<MarrowenRow> &rewardMilestoneRow() const { return _rewardMilestoneRow; }
    const std::shared_ptr<MarrowenMLNode> &reqML() const { return _reqML; }
    const std::shared_ptr<MarrowenMLNode> &progressML() const { return _progressML; }
    const std::string &sprite() const { return _sprite; } // may be empty
    const engine::ValueMap &displayContent() const { return _displayContent; }
    engine::ValueList targetGroups() const; // the values of "reward_milestone" whose rows are its targets
    bool isAvailable() const;
    int lastClaim() const;
    float currentProgress() const;
    int basedOnValue(BasedOn basedOn) const;

    // --- The ladder. A milestone that isn't there is null; of two with the same target the earlier is given. ---

    const std::deque<Milestone> &milestones() const { return _milestones; }        // by their first targets
    const Milestones &claimableMilestones() const { return _claimableMilestones; } // at the last change of progress
    const Milestone *getMilestone(int typeId) const;
    int getMilestoneIndex(int typeId) const; // -1 when it isn't there
    const Milestone *getLastMilestone() const { return _milestones.empty() ? nullptr : &_milestones.back(); }
    RewardMilestoneState milestoneState(const Milestone &milestone) const;

    // "Next" lies above the progress, "previous" at or below it.
    const Milestone *getNextMilestone(int givenProgress) const;
    const Milestone *getPreviousMilestone(int givenProgress) const;
    std::optional<int> getNextTarget(int givenProgress) const;
    std::optional<int> getPreviousTarget(int givenProgress) const;
    const Milestone *getNextMilestone(BasedOn from) const { return getNextMilestone(basedOnValue(from)); }
    const Milestone *getPreviousMilestone(BasedOn from) const { return getPreviousMilestone(basedOnValue(from)); }
    std::optional<int> getNextTarget(BasedOn from) const { return getNextTarget(basedOnValue(from)); }
    std::optional<int> getPreviousTarget(BasedOn from) const { return getPreviousTarget(basedOnValue(from)); }
    // The next target of the last milestone, seen from the last claim; 0 without one.
    int finalTarget() const;

    Milestones milestonesUpcomingBeyond(int givenProgress) const;
    // These list a repeating milestone once for each of its targets, which lie above the first number.
    Milestones getMilestonesInRange(int minTarget, int maxTarget) const;
    Milestones getMilestonesStartingFrom(int givenProgress, int count) const;

    // The share of the whole track that is passed, counted in milestones.
    float fill(ProgressMode fillMode) const;

    TieInDataSource dataSource() const;
    // One for each milestone whose first target lies in the range, ends included; -1 is no maximum.
    std::vector<TieInDataSource> dataSourceClamped(int minTarget, int maxTarget) const;

    // --- Claims ---

    // Claims that target of the first of the tracks, if the player's rows say that something is to be had.
    static ClaimCode RewardMilestonesClaim(const std::vector<int> &milestoneIds, int target,
                                           ServerRequest::Callback callback, bool convertItems);
    static ClaimCode RewardMilestonesClaim(int rewardMilestoneType, int target, ServerRequest::Callback callback,
                                           bool convertItems);
    // Asks only whether the track's own conditions are met.
    ClaimCode claim(int target, ServerRequest::Callback callback, bool convertItems,
                    std::vector<int> milestoneIds = {}) const;
    // The target of that row which is claimed after that claim.
    static int GetLoopTarget(const TypeRow &data, int lastClaim);

    // The owner's row of a track, made when it is missing.
    static std::shared_ptr<MarrowenRow> OwnRow(int id, const std::shared_ptr<MarrowenObject> &who = nullptr);
    // The rows of "reward_milestone_targets" that name that track, in the order of the table.
    static TypeRows TargetRows(int id);

    engine::Event<> onProgressUpdated;
    engine::Event<> onLastClaimUpdated;
    engine::Event<TypeRows> onClaimBecomeAvailable; // the target rows that the last progress has reached
    engine::Event<> onAvailabilityUpdated;

private:
    bool isActive() const;
    void createMilestoneList();
    Milestones findClaimable() const;
    Milestones stepsAfter(int progress, int maxTarget, int count) const;
    ClaimCode checkClaim() const;
    void stopListening();
    void onProgressMLProgress();
    void rewardMilestoneRowUpdated();

    int _id;
    std::shared_ptr<MarrowenObject> _who;
    std::shared_ptr<TypeRow> _type;
    std::shared_ptr<MarrowenRow> _rewardMilestoneRow;
    std::shared_ptr<MarrowenMLNode> _reqML;
    std::shared_ptr<MarrowenMLNode> _progressML;
    std::deque<Milestone> _milestones;
    Milestones _claimableMilestones;
    std::string _sprite;
    engine::ValueMap _displayContent;
    int _lastClaim; // as last told
    bool _disableDisposal = false;
    std::vector<engine::Subscription> _subscriptions;
};
