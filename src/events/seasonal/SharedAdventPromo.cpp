/*
 * Opens the calendar's dialog and keeps the promo's label and badge up to date. The label follows
 * changes of the player's row until the calendar has ended, while the badge is checked once a
 * second, as it also depends on time.
 */
#include "events/seasonal/SharedAdventPromo.h"

#include "core/contexts/Game.h"
#include "core/creation/Creation.h"
#include "core/time/ServerTime.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRow.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "events/seasonal/ModalChristmasEvent.h"

using namespace engine;

REGISTER(SharedAdventPromo, Component) {
    field("_buttonText", &SharedAdventPromo::_buttonText).required();
    field("_toHang", &SharedAdventPromo::_toHang).required();
    method("tapLobbyPromo", &SharedAdventPromo::tapLobbyPromo);
}

Ref<SharedAdventPromo> SharedAdventPromo::Make() {
    return Helpers::create<SharedAdventPromo>("shared/sharedAdventPromo");
}

void SharedAdventPromo::started() {
    Game::WaitOneFrame([this, self = Ref(this)] {
        // The promo may be destroyed during the frame of waiting.
        if (!self)
            return;
        _event = EventSync::Current(EventType::SeasonalCalendar);
        // Subscribed before the first check, because changeText() ends the subscription once the
        // label is final.
        _changes = Game::Me()->personal()->onUpdate.add(this, [this](const auto &) { changeText(); });
        changeText();
    });
}

void SharedAdventPromo::changeText() {
    if (!_event || !SeasonProgress(_event->subType()).hasEnded())
        return;
    _buttonText->setKey("ADVENT_TREE");
    _changes.end();
}

// A stage ends with an item or with a day.
void SharedAdventPromo::update() {
    const int now = ServerTime::Now();
    // Until started() has found the event, the badge stays off.
    if (std::exchange(_checkedAt, now) != now)
        _toHang->setActive(_event && SeasonProgress(_event->subType()).calendar(_event->startTime()).mayDecorate());
}

void SharedAdventPromo::tapLobbyPromo() {
    ModalChristmasEvent::Make();
}
