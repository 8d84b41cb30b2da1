#pragma once

#include "engine/object/SceneObject.h"

#include <memory>

class MarrowenML;
class MonoTray;

namespace engine {
class AnimationController;
}

// The reward herd: a bull runs across the screen and, in passing, lays rewards on random cards of the table. The player
// collects each by playing its card. It is gone after three seconds.
class SharedPowerupRewards : public engine::Component {
    REGISTERED;

public:
    // With the id of the setting that holds the rewards, one token for each card.
    static engine::Ref<SharedPowerupRewards> Make(int powerupRewardID);

    void animateRewards();
    void done() { object().destroy(); }

    void started() override;
    void update() override;

private:
    void make(int powerupRewardID);

    engine::Ref<engine::SceneObject> _bull;
    engine::Ref<engine::AnimationController> _bullAnimator;
    engine::Ref<engine::AnimationController> _dustAnimator;
    engine::Ref<MonoTray> _rewardDisplay;
    bool _rewardsAnimated = false;
    std::shared_ptr<MarrowenML> _rewardML;
};
