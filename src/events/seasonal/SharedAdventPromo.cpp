#include "events/seasonal/SharedAdventPromo.h"

#include "core/contexts/Game.h"
#include "core/creation/Creation.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRow.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "events/seasonal/ModalChristmasEvent.h"

using namespace engine;

REGISTER(SharedAdventPromo, Component) {
    field("_buttonText", &SharedAdventPromo::_buttonText).required();
    method("tapLobbyPromo", &SharedAdventPromo::tapLobbyPromo);
}

Ref<SharedAdventPromo> SharedAdventPromo::Make() {
    return Helpers::create<SharedAdventPromo>("shared/sharedAdventPromo");
}

void SharedAdventPromo::started() {
    Game::WaitOneFrame([this, self = Ref(this)] {
        if (!self)
            return;
        if (const auto event = EventSync::Current(EventType::SeasonalCalendar))
            _subType = event->subType();
        _changes = Game::Me()->personal()->onUpdate.add(this, [this](const auto &) { changeText(); });
        changeText();
    });
}

void SharedAdventPromo::changeText() {
    if (!SeasonProgress(_subType).hasEnded())
        return;
    _buttonText->setKey("ADVENT_TREE");
    _changes.end();
}

void SharedAdventPromo::tapLobbyPromo() {
    ModalChristmasEvent::Make();
}
