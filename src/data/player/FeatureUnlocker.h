#pragma once

#include "core/states/MonoStateMachine.h"

class MarrowenML;

// Hides its object until the player has unlocked a feature, a row of "feature_unlocks". What was shown once stays.
class FeatureUnlocker : public MonoStateMachine {
    REGISTERED;

public:
    // One that doesn't watch says yes, though its object stays hidden.
    bool featureUnlocked() const;

    void onCreation() override;
    void onDestruction() override;

private:
    void mlProgress();
    void letGo();

    int _typeId = 0;
    bool listenForProgress = true;
    std::shared_ptr<MarrowenML> _ml; // the condition, while it is watched
};
