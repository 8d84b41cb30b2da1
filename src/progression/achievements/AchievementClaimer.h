#pragma once

#include "engine/object/Template.h"

class TypeRow;

// Watches the goals of the open achievements: the next step of each group, and all that have no group. It counts those
// that are met, and by its mode claims or announces them, one at a time in the whole process. It stands on a context:
//
//     <AchievementClaimer _claimMode="Hybrid" _startListening="PostMainQueue" _onClaimTemplate="shared/…"/>
class AchievementClaimer : public engine::Component {
    REGISTERED;

public:
    enum class ClaimMode {
        Automatic, // claims, then shows the toast
        Manual,    // only counts
        Hybrid,    // shows the toast once; the player claims in the dialog
    };
    // `PostMainQueue` waits for the end of the `MainQueue` on the same object, and never starts without one.
    enum class StartListening { AtStart, Manual, PostMainQueue };

    // The unclaimed one with the lowest "group_sequence"; null when the group is complete.
    static std::shared_ptr<TypeRow> NextAchievementInGroup(int groupId);

    void startListening(); // only the first call counts

    engine::Event<int> onClaimableCountChange; // with the number of watched goals that are met

    void created() override;
    void started() override;
    void destroyed() override;

private:
    class AchievementGroupListener;
    class AchievementPender;
    using Penders = std::vector<std::shared_ptr<AchievementPender>>;

    void onQueueComplete() { startListening(); }
    void onZeroClaimed(AchievementPender &pender);
    void onBecameAffordable() { onClaimableCountChange.raise(++_readyCount); }
    void onBecomeUnaffordable() { onClaimableCountChange.raise(--_readyCount); }

    engine::Ref<engine::Template> _onClaimTemplate; // its root is an `IAchevementClaimed`; null for no toasts
    float _scanFrequency = 5;                       // seconds between two looks at a goal
    ClaimMode _claimMode = ClaimMode::Automatic;
    StartListening _startListening = StartListening::AtStart;

    std::vector<std::shared_ptr<AchievementGroupListener>> _groupListeners;
    Penders _zeroGroup;
    int _readyCount = 0;
    bool _started = false;
};
