/*
 * Checks the feature's condition once on creation and leaves the object visible if it is met.
 * Otherwise it hides the object and, if told to listen, checks again at each progress of the
 * condition and each update of the player's default row. The first check that succeeds ends the
 * watch and shows the object.
 */
#include "data/player/FeatureUnlocker.h"

#include "core/contexts/Game.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRow.h"
#include "data/tables/TypeSelect.h"
#include "engine/object/Register.h"

using namespace engine;

REGISTER(FeatureUnlocker, MonoStateMachine) {
    field("_typeId", &FeatureUnlocker::_typeId);
    field("listenForProgress", &FeatureUnlocker::listenForProgress);
}

bool FeatureUnlocker::featureUnlocked() const {
    return !_ml || _ml->canAfford();
}

void FeatureUnlocker::onCreation() {
    MonoStateMachine::onCreation();
    const auto feature = TypeSelect::Select("feature_unlocks", _typeId);
    if (!feature) {
        log::error("there is no feature " + std::to_string(_typeId) + " to unlock");
        return;
    }
    // An unknown feature has returned above, so its object stays visible.
    const std::shared_ptr<MarrowenML> condition = feature->getMML("req_ml");
    if (condition->canAfford())
        return;
    object().setActive(false);
    if (!listenForProgress)
        return;
    _ml = condition;
    listen(_ml->onProgress, [this](const auto &) { mlProgress(); });
    _ml->activateEvents(0);
    // An expression with "or" doesn't tell of its rows. Being in a club is such a condition.
    const auto me = Game::Me();
    if (const auto own = me ? me->defaultRow() : nullptr)
        listen(own->onUpdate, [this](const auto &) { mlProgress(); });
}

void FeatureUnlocker::onDestruction() {
    MonoStateMachine::onDestruction();
    letGo();
}

void FeatureUnlocker::mlProgress() {
    if (!_ml || !_ml->canAfford())
        return;
    // Once _ml is empty, later updates of the player's row return at once, and featureUnlocked
    // says yes.
    letGo();
    object().setActive(true);
}

void FeatureUnlocker::letGo() {
    // Emptied before it is disposed of, so a second call, as from onDestruction, does nothing.
    if (const auto condition = std::exchange(_ml, nullptr))
        condition->dispose();
}
