#pragma once

#include "engine/object/Component.h"
#include "ui/binding/ITieInReceiver.h"

class RewardMilestones;

// The base of what shows the progress of a reward track and keeps it current. A receiver hands it a map such as
// {"_reward_milestone": 500, "_display": 1}: the track, and optionally the number of a display mode.
class RewardMilestoneView : public engine::Component, public ITieInReceiver {
    REGISTERED;

public:
    // While any pause is held nothing is redrawn; the end of the last redraws at once. Gives back the release.
    std::function<void()> pause();
    void releasePause();
    void addListener(); // also redraws
    void removeListener() { _subscriptions.clear(); }
    void updateData() { handleProgress(); }
    virtual void handleProgress() = 0;

protected:
    void follow(std::shared_ptr<RewardMilestones> track, bool listenForChanges);

    std::shared_ptr<RewardMilestones> _rm; // null before the first data

private:
    int _pauses = 0;
    bool _listenForChanges = false;
    std::vector<engine::Subscription> _subscriptions;
};
