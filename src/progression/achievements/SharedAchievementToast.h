#pragma once

#include "progression/achievements/IAchevementClaimed.h"

namespace engine {
class CanvasGroup;
}

// The plaque that rises for two seconds when an achievement is reached or claimed. Its receivers
// get "name" and "icon".
class SharedAchievementToast : public engine::Component, public IAchevementClaimed {
    REGISTERED;

public:
    engine::Ref<engine::Component> make(int typeId, std::function<void()> afterAnimationCallback) override;

    void started() override;
    void destroyed() override;

private:
    void goDown();
    void stepAside();
    void afterDelay();

    engine::Ref<engine::CanvasGroup> _group;
    std::string _standAloneIcon; // for an achievement without a group
    std::function<void()> _callback;
    int _typeId = 0;
};
