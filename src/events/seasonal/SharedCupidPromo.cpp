/*
 * Shows the player's stage in the lobby and opens the introduction or the dialog on a tap.
 * setupCupid() reads the stage into `_iteration`, and setupNotif() builds the badge from it, so
 * they run in that order.
 */
#include "events/seasonal/SharedCupidPromo.h"

#include "contract/SeasonStages.h"
#include "core/contexts/Game.h"
#include "core/creation/Creation.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRow.h"
#include "engine/object/Register.h"
#include "events/seasonal/ModalCupidEducation.h"
#include "events/seasonal/ModalCupidEvent.h"
#include "events/seasonal/SharedAnimatedCupid.h"
#include "progression/missions/MissionCounter.h"

using namespace engine;

REGISTER(SharedCupidPromo, Component) {
    field("_cupidSpawn", &SharedCupidPromo::_cupidSpawn).required();
    field("_missionCounter", &SharedCupidPromo::_missionCounter).required();
    method("tapLobbyPromo", &SharedCupidPromo::tapLobbyPromo);
}

Ref<SharedCupidPromo> SharedCupidPromo::Make() {
    return Helpers::create<SharedCupidPromo>("shared/sharedCupidPromo");
}

void SharedCupidPromo::started() {
    _cupidEvent = EventSync::Current(EventType::Rescue);
    if (!_cupidEvent)
        return;
    _animatedCupid = SharedAnimatedCupid::Make(nullptr);
    _animatedCupid->standOn(_cupidSpawn, 0.2f);
    // Listening starts after the event and Cupid are set, because setupCupid() uses both
    // unchecked.
    Game::Me()->personal()->onUpdate.listen(this, [this](const auto &) { setupCupid(); });
    setupCupid();
    setupNotif();
}

void SharedCupidPromo::setupCupid() {
    _iteration = SeasonProgress(_cupidEvent->subType()).level();
    _animatedCupid->setIdleOfStage(_iteration);
}

void SharedCupidPromo::setupNotif() {
    // After the last stage there is no further mission group, so the counter keeps its former one.
    if (_iteration >= SeasonStages::count)
        return;
    _missionCounter->setMissionGroupId(_cupidEvent->subType() + _iteration);
    _missionCounter->setCurrentEvent(_cupidEvent);
    _missionCounter->missionAvailable();
    _missionCounter->setCounter();
}

void SharedCupidPromo::tapLobbyPromo() {
    if (!_cupidEvent)
        return;
    // A start mark of 0, or one from before this event, means that the player has not joined it.
    // If the event began at 1000, marks 0 and 900 open the introduction and 1200 opens the dialog.
    if (SeasonProgress(_cupidEvent->subType()).startTime() <= _cupidEvent->startTime())
        ModalCupidEducation::Make(_cupidEvent->subType(), nullptr);
    else if (const auto dialog = ModalCupidEvent::Make())
        dialog->then(this, [this] {
            setupCupid();
            setupNotif(); // the stage may be another by now
            _missionCounter->setCounter();
        });
}
