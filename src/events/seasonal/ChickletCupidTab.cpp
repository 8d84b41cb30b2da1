/*
 * Turns a stage number and an event group from the bound data into a picture and one of three
 * looks, by comparing that stage with the player's level in the season.
 */
#include "events/seasonal/ChickletCupidTab.h"

#include "engine/draw/Image.h"
#include "engine/object/Register.h"
#include "events/seasonal/SeasonProgress.h"

REGISTER(ChickletCupidTab, MonoChicklet) {
    field("_tabSprites", &ChickletCupidTab::_tabSprites);
    field("_tabImage", &ChickletCupidTab::_tabImage).required();
    state<StateActive>("StateActive");
    state<StateInactive>("StateInactive");
    state<StateComplete>("StateComplete");
}

TieInDataSource ChickletCupidTab::process(TieInDataSource dataSource) {
    _tabId = dataSource.getInt("spriteId");
    _cupidEventGroupId = dataSource.getInt("groupId");
    _tabImage->setSprite(_tabSprites.at(std::size_t(_tabId)));
    detectState();
    return dataSource;
}

// Needs `process` first, for the stage and the group. At level 1, tab 0 is complete, tab 1 active
// and tab 2 inactive.
void ChickletCupidTab::detectState() {
    _stage = SeasonProgress(_cupidEventGroupId).level();
    if (_tabId < _stage)
        toState<StateComplete>();
    else if (_tabId == _stage)
        toState<StateActive>();
    else
        toState<StateInactive>();
}
