/*
 * Keeps a badge in step with the claimable count that `MissionSync` holds for one group. A change
 * of that count arrives by event and goes through `displayNotif`, which reads the number afresh.
 * For staged events, `missionAvailable` works out the next mission and needs `setCurrentEvent` to
 * have been called before.
 */
#include "progression/missions/MissionCounter.h"

#include "contract/Currency.h"
#include "contract/SeasonStages.h"
#include "core/contexts/Game.h"
#include "core/time/TickingTimer.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/User.h"
#include "data/tables/TypeSelect.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "progression/missions/MissionSync.h"

using namespace engine;

REGISTER(MissionCounter, Component) {
    field("_counter", &MissionCounter::_counter).required();
    field("_missionGroupId", &MissionCounter::_missionGroupId);
}

void MissionCounter::created() {
    _text = _counter->componentBelow<Text>();
    _counter->setActive(false);
}

void MissionCounter::started() {
    if (const auto missions = Game::Context<MissionSync>())
        missions->onClaimableMissionCountChange.listen(this, [this](int groupId) { displayNotif(groupId); });
    if (_missionGroupId == MissionSync::DailyGroup)
        setCounter();
}

void MissionCounter::displayNotif(int groupId) {
    if (groupId != _missionGroupId)
        return;
    const auto missions = Game::Context<MissionSync>();
    // In a context without a `MissionSync` the count is 0 and the badge stays hidden.
    const int count = missions ? missions->claimableCount(groupId) : 0;
    _counter->setActive(count != 0);
    if (count != 0)
        _text->setText(std::to_string(count));
}

// Needs `_event`, which the caller checks. If a stage had 5 missions, stage 2 with 3 tokens would
// give the first mission's id plus 13.
int MissionCounter::nextStagedMission() const {
    const int stage = Game::Me()->personal()->getInt("advent_" + std::to_string(_event->subType()) + "_level");
    const int claimed = (*Game::Me())["currencies"]->getOrCreate({Currency::EventTokens})->getInt("amount");
    return SeasonStages::firstMission + SeasonStages::missions * stage + claimed;
}

void MissionCounter::missionAvailable() {
    if (!_event)
        return;
    const int id = nextStagedMission();
    const auto mission = TypeSelect::Select("missions", id);
    // A mission that already has a row has been unlocked, so there is nothing left to announce.
    if (!mission || (*Game::Me())["missions"]->get({id}))
        return;
    // The trigger is evaluated with the event's start time as its argument.
    if (MarrowenML::Make(Value(mission->getString("auto_trigger")), 1, nullptr, {_event->startTime()})->canAfford())
        setCounter();
    else if (!_timer)
        _timer = TickingTimer::Make(this, 30, [this] { autoCheckMissions(); });
}
