#pragma once

#include "core/states/MonoStateMachine.h"

class ChickletMLToken;
class MarrowenRow;

namespace engine {
class Text;
}

// The badge on a power-up's button: how many the player owns or, with none, the price of the next one in this game.
// Put `<use template="game/powerupBadge"/>` on the button, and call `init`.
class PowerupCounterController : public MonoStateMachine {
    REGISTERED;

public:
    void init(int powerupId);
    void updateCount();
    void updatePayout(); // after a purchase, which raises the price
    void updatedCount(const std::shared_ptr<MarrowenRow> &) { updateCount(); }

    void enabled() override;

private:
    struct StateCount : MonoState {};
    struct StatePay : MonoState {};

    void onCreation() override;
    int priceLevel() const;

    int _powerupId = -1;
    engine::Ref<engine::Text> _counterText;
    engine::Ref<ChickletMLToken> _token;
    engine::Subscription _stockUpdates;
};
