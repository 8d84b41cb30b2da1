/*
 * Shows one unfinished mission at a time and replaces it when its goal is met. `started` sorts the
 * table once; `next` picks from that list, and `refresh` shows the pick and listens to its goal.
 * Progress that meets the goal calls `refresh` again, which drops the old goal before it opens the
 * new one.
 */
#include "progression/missions/MissionDisplay.h"

#include "core/contexts/Game.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/User.h"
#include "data/tables/TypeSelect.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"

using namespace engine;

REGISTER(MissionDisplay, Component) {
    field("_missionText", &MissionDisplay::_missionText).required();
}

void MissionDisplay::started() {
    _missionText->setKey("MISSIONS_NONE");
    _Missions = TypeSelect::Select("missions")->sort("priority");
    refresh();
}

void MissionDisplay::destroyed() {
    stopWatching();
}

// Makes no row: to a staged event, a mission with a row is one that was unlocked.
bool MissionDisplay::iClaimed(int missionId) {
    const auto own = (*Game::Me())["missions"]->get({missionId});
    return own && own->getInt("claimed") == 1;
}

std::shared_ptr<TypeRow> MissionDisplay::next() {
    // Removes claimed missions up to the first unclaimed one, so with claimed, claimed, open,
    // claimed the first two go and the last stays.
    _Missions.erase(_Missions.begin(), std::ranges::find_if_not(_Missions, iClaimed, &TypeRow::id));
    const auto open =
        std::ranges::find_if(_Missions, [](const auto &mission) { return !mission->getMML("requires")->canAfford(); });
    return open == _Missions.end() ? nullptr : *open;
}

void MissionDisplay::refresh() {
    const auto mission = next();
    // The same mission keeps its text and its listener. Null at the very first call also ends
    // here, which is why `started` sets the "none" text beforehand.
    if (std::exchange(_current, mission) == mission)
        return;
    stopWatching();
    if (!mission)
        return _missionText->setKey("MISSIONS_NONE");
    _missionText->setText(mission->getString("description"));
    _currentMML = mission->getMML("requires");
    _currentMML->activateEvents(0);
    _currentMML->onProgress.listen(this, [this](const MarrowenML::ML &goal) { currentOnProgress(*goal); });
}

void MissionDisplay::currentOnProgress(MarrowenML &goal) {
    if (goal.canAfford())
        refresh();
}

void MissionDisplay::stopWatching() {
    // There is no goal yet before the first mission is shown.
    if (_currentMML)
        _currentMML->dispose();
}
