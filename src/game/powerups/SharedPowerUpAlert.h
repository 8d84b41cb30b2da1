#pragma once

#include "core/states/MonoStateMachine.h"

class MarrowenML;

// A small sign for any screen that tells whether the player's power-ups have run low, and leads to more of them. It
// follows the stock for as long as it is there.
class SharedPowerUpAlert : public MonoStateMachine {
    REGISTERED;

public:
    struct StateLow;
    struct StatePlenty;

    static engine::Ref<SharedPowerUpAlert> Make();
    void make();

    bool powerUpsLow() const;
    void tapTopUp();
    // Shows power-ups that were granted. `pause` may be none, and runs when the player has taken them.
    void afterPayout(const std::shared_ptr<MarrowenML> &payout, std::function<void()> pause);

private:
    struct StateWatching;
};

// The base of both states: hears of each change of the stock.
struct SharedPowerUpAlert::StateWatching : ParentState<SharedPowerUpAlert> {
    void enter(const engine::ValueMap &parameters) override;
    virtual void upsUpdated() = 0;
};

struct SharedPowerUpAlert::StateLow : StateWatching {
    void upsUpdated() override;
    void available(bool isAvailable) const; // an advertisement that pays power-ups
};

struct SharedPowerUpAlert::StatePlenty : StateWatching {
    void upsUpdated() override;
};
