/*
 * Runs a sign with two states, low and plenty, that follow the player's `power_ups` table. `make`
 * enters the first state by the stock at hand; from then on each state listens to the table and
 * checks only whether it has to give way to the other.
 */
#include "game/powerups/SharedPowerUpAlert.h"

#include "core/contexts/Game.h"
#include "core/creation/Creation.h"
#include "data/player/User.h"
#include "engine/object/Register.h"
#include "game/powerups/PowerupCatalogue.h"
#include "game/powerups/info/ModalPowerUpDetails.h"
#include "platform/analytics/AnalyticsWrapper.h"
#include "postgame/payouts/ModalItemReceived.h"
#include "ui/modals/ModalStack.h"

using namespace engine;

REGISTER(SharedPowerUpAlert, MonoStateMachine) {
    method("tapTopUp", &SharedPowerUpAlert::tapTopUp);
    state<StateLow>("StateLow");
    state<StatePlenty>("StatePlenty");
}

Ref<SharedPowerUpAlert> SharedPowerUpAlert::Make() {
    const auto alert = Helpers::create<SharedPowerUpAlert>("shared/sharedPowerUpAlert");
    alert->make();
    return alert;
}

void SharedPowerUpAlert::make() {
    if (powerUpsLow())
        toState<StateLow>();
    else
        toState<StatePlenty>();
}

bool SharedPowerUpAlert::powerUpsLow() const {
    return PowerupCatalogue::runsLow();
}

void SharedPowerUpAlert::tapTopUp() {
    if (const auto details = ModalPowerUpDetails::Make())
        ModalStack::Show(details);
}

// The dialog's close event holds `pause` on behalf of nobody, so it doesn't depend on the sign
// still being there. The sign turns to plenty without asking the stock; should that still be low,
// the next change of the table turns it back.
void SharedPowerUpAlert::afterPayout(const std::shared_ptr<MarrowenML> &payout, std::function<void()> pause) {
    const auto dialog = ModalItemReceived::Make(payout);
    if (pause)
        dialog->onClose.listen(nobody, std::move(pause));
    toState<StatePlenty>();
}

void SharedPowerUpAlert::StateWatching::enter(const ValueMap &) {
    (*Game::Me())["power_ups"]->onUpdate.listen(this, [this](const auto &) { upsUpdated(); });
}

void SharedPowerUpAlert::StateLow::upsUpdated() {
    if (!_m->powerUpsLow())
        toState<StatePlenty>();
}

// The answer about the advertisement may arrive after the state was left, and then no offer is
// reported.
void SharedPowerUpAlert::StateLow::available(bool isAvailable) const {
    if (isAvailable && !exited())
        AnalyticsWrapper::AdOffer(true, AnalyticsWrapper::AdNetwork::None, "2");
}

void SharedPowerUpAlert::StatePlenty::upsUpdated() {
    if (_m->powerUpsLow())
        toState<StateLow>();
}
