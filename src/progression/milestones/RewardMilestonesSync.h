#pragma once

#include "engine/object/Component.h"
#include "ui/binding/TieInDataSource.h"

// Tells whether the reward tracks of the running events have a claim ready. It stands beside the `EventSync`, whose
// events it reads once, when it starts.
//
// Here a target repeats by its "looping" and the track's "loop_modulus"; `RewardMilestones` goes by "loop_target".
// Tables give both the same step.
class RewardMilestonesSync : public engine::Component {
    REGISTERED;

public:
    class RewardMilestoneDispatcher;
    using Dispatcher = std::shared_ptr<RewardMilestoneDispatcher>;

    // Where the player stands between the target that was claimed last and the next.
    struct RewardMilestoneInfo {
        std::shared_ptr<TypeRow> current; // null, and its target 0, when there is none; like `next`
        int currentTarget = 0;
        std::shared_ptr<TypeRow> next;
        int nextTarget = 0;
        std::shared_ptr<MarrowenMLNode> progressML;
        float progressHumanPercent = 0; // of the way between the two; 1 and more is reached
        float totalProgressHumanPercent = 0;
        std::string progressHumanText;      // "5/10"
        std::string totalProgressHumanText; // "25/30"
    };

    // One target of a row of "reward_milestone_targets".
    struct Reward {
        std::shared_ptr<TypeRow> reward;
        int target = 0;
        bool claimed = false;

        TieInDataSource dataSource() const;
    };

    static RewardMilestoneInfo Info(int rewardMilestoneTypeId);
    // All targets, up to so many repetitions past the first that isn't claimed.
    static std::vector<Reward> RewardList(int rewardMilestoneTypeId, int lookAheadLoops);

    // Calls back once the component has started; with null for a track that no running event has.
    void getRewardMilestoneDispatcher(int rewardMilestoneId, std::function<void(Dispatcher)> callback);
    bool getRewardMilestoneClaimable(int rewardMilestoneId) const; // as last told
    void forceUpdateClaimed();

    void started() override;
    void destroyed() override;

private:
    Dispatcher find(int rewardMilestoneId) const;

    std::vector<Dispatcher> _dispatchers;
    bool _gotRewards = false;
    std::vector<std::function<void()>> getDispatcher; // requests from before the start
};

// Watches the progress of one track, and tells when a claim becomes ready or stops being so. A claim alone tells
// nothing until `forceUpdate`.
class RewardMilestonesSync::RewardMilestoneDispatcher {
public:
    explicit RewardMilestoneDispatcher(int rewardMilestoneId);

    bool isReadyForClaim() const;
    void updateProgress();
    void forceUpdate(); // tells, changed or not
    void dispose();

    engine::Event<bool> onClaimedUpdated;

private:
    friend class RewardMilestonesSync;

    int _rewardMilestoneId;
    std::shared_ptr<MarrowenMLNode> _ml;
    bool _isReadyForClaim;
    engine::Subscription _progress;
};
