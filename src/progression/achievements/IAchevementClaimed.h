#pragma once

#include "engine/object/Component.h"

// What the root of an `AchievementClaimer`'s toast template has.
class IAchevementClaimed {
public:
    // Shows that row of "achievements". The callback must run exactly once, also when the toast is destroyed early.
    virtual engine::Ref<engine::Component> make(int typeId, std::function<void()> afterAnimationCallback) = 0;

protected:
    ~IAchevementClaimed() = default;
};
