#pragma once

#include "engine/object/Component.h"

class MLDisplay;
class MarrowenML;

// What the stampede of a game has brought, in a ring around a sack that swallows one reward after the other. It calls
// back once: after the last of them, or after a tap.
class SharedPostGameStreakReward : public engine::Component {
    REGISTERED;

public:
    static engine::Ref<SharedPostGameStreakReward> Make(const std::shared_ptr<MarrowenML> &ml,
                                                        std::function<void()> callback);

    void tapSkip() { animateOut(); }

private:
    void make(const std::shared_ptr<MarrowenML> &ml);
    void setRewardRotations();
    void animateRewardsIn(float delay);
    void animateOut();
    void dustExplosion();
    void close();

    engine::Ref<MLDisplay> _mlDisplay; // its cells are `ChickletPostGameStreakReward`
    engine::Ref<engine::SceneObject> _container;
    engine::Ref<engine::SceneObject> _dustExplosion;
    std::function<void()> _callback;
    bool _skippable = true;
};
