#include "game/powerups/PowerupCounterController.h"

#include "core/contexts/Game.h"
#include "core/values/Formatting.h"
#include "data/markup/Expressions.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/rows/MarrowenRow.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "game/powerups/PowerupCatalogue.h"
#include "game/powerups/PowerupManager.h"
#include "postgame/payouts/ChickletMLToken.h"

REGISTER(PowerupCounterController, MonoStateMachine) {
    field("_counterText", &PowerupCounterController::_counterText).required();
    field("_token", &PowerupCounterController::_token).required();
    state<StateCount>("StateCount");
    state<StatePay>("StatePay");
}

void PowerupCounterController::onCreation() {
    MonoStateMachine::onCreation();
    toState<StateCount>();
}

void PowerupCounterController::enabled() {
    MonoStateMachine::enabled();
    updateCount();
}

void PowerupCounterController::init(int powerupId) {
    _powerupId = powerupId;
    _stockUpdates = PowerupCatalogue::stock(powerupId)->onUpdate.add(this, [this](auto row) { updatedCount(row); });
    updatePayout();
    updateCount();
}

void PowerupCounterController::updateCount() {
    if (_powerupId == -1)
        return;
    const int amount = PowerupCatalogue::owned(_powerupId);
    if (amount == 0) {
        if (!isIn<StatePay>())
            toState<StatePay>();
        return;
    }
    if (!isIn<StateCount>())
        toState<StateCount>();
    _counterText->setText(Helpers::Grouped(amount));
}

void PowerupCounterController::updatePayout() {
    const auto token = Helpers::FirstToken(PowerupCatalogue::price(_powerupId, priceLevel()));
    _token->object().setActive(token != nullptr);
    _token->setToken(token);
}

int PowerupCounterController::priceLevel() const {
    const auto manager = Game::Context<PowerupManager>();
    switch (_powerupId) {
    case PowerupId::ExtraCards:
        return manager ? manager->extraCardsPurchasedThisLevel() : 0;
    case PowerupId::Undo:
        return manager ? manager->undoPurchasedThisLevel() : 0;
    case PowerupId::WildCard:
        return manager ? manager->wildCardsPurchasedThisLevel() : 0;
    default:
        return 1;
    }
}
