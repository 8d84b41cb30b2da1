/*
 * Goes through a table of alarms once, as the component starts, and sends one command for each
 * active row whose condition the player meets. Nothing is kept here, and no answer is awaited.
 */
#include "progression/timed/ContentAlarms.h"

#include "core/contexts/Game.h"
#include "core/time/ServerTime.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/User.h"
#include "data/tables/TypeSelect.h"
#include "engine/object/Register.h"
#include "server/commands/catalogue/SessionCommands.h"

REGISTER(ContentAlarms, engine::Component) {}

void ContentAlarms::started() {
    constexpr int hour = 3600;
    const auto alarms = TypeSelect::Select("content_alarms");
    const auto personal = (*Game::Me())["personal"]->find("");
    // At a server time of 10000 the limit is 6400: a last alarm at 6400 still blocks, one at 6399
    // doesn't.
    if (!alarms || !personal || Game::Me()->isDev() ||
        personal->getInt("last_content_alarm") >= ServerTime::get() - hour)
        return;
    for (const auto &alarm : *alarms)
        if (alarm->getInt("active") != 0 && alarm->getMML("ml")->canAfford())
            ServerBase::ContentAlarm(alarm->id(), nullptr);
}
