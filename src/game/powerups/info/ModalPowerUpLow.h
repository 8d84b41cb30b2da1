#pragma once

#include "ui/modals/MonoModal.h"

class MarrowenML;
class MonoTray;

// Tells before a game which power-ups of the bar have run low, and offers the way to more of them.
class ModalPowerUpLow : public MonoModal {
    REGISTERED;

public:
    using Callback = std::function<void()>;

    // The callback runs once, however the player leaves: after a visit to the power-up screen, when that has closed.
    static engine::Ref<ModalPowerUpLow> Make(Callback callback);

    void populatePowerups();
    void tapNoThanks() { done(); }
    void done() { close(); }
    void tapShop();
    // Shows what was granted, and the new stock. `pause`, if there is one, runs when the player has seen it.
    void afterPayout(const std::shared_ptr<MarrowenML> &payout, Callback pause);
    void close() override;

private:
    engine::Ref<MonoTray> _powerupInventory;
    Callback _callback;
};
