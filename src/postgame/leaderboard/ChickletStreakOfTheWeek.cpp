/*
 * Looks up the player behind a list row, adds the columns that its receivers read and starts
 * loading the face. process() keeps the player it found, and a later tap opens the card for that
 * same player.
 */
#include "postgame/leaderboard/ChickletStreakOfTheWeek.h"

#include "core/contexts/Game.h"
#include "core/creation/PlayerPicture.h"
#include "core/values/Formatting.h"
#include "data/player/User.h"
#include "data/rows/MarrowenAuthorityServer.h"
#include "engine/object/Register.h"
#include "server/downloads/RemoteImageLoader.h"
#include "social/profile/PlayerFields.h"
#include "ui/bars/ScreensByName.h"
#include "ui/modals/ModalStack.h"

using namespace engine;

REGISTER(ChickletStreakOfTheWeek, MonoChicklet) {
    field("_avatar", &ChickletStreakOfTheWeek::_avatar).required();
    method("tapMe", &ChickletStreakOfTheWeek::tapMe);
}

TieInDataSource ChickletStreakOfTheWeek::process(TieInDataSource row) {
    _who = MarrowenAuthorityServer::Singleton().get<User>(row.getString("objectid"));
    row.set("avatar", _who->id());
    row.set("level", Helpers::Grouped(row.getInt("score")));
    row.set("cardImage", PlayerFields::cardImage(*_who));
    RemoteImageLoader::LoadImage(_avatar, Helpers::imageURL(_who));
    return row;
}

void ChickletStreakOfTheWeek::tapMe() {
    // Before a row has come there is nobody to show, and during a game the tap does nothing.
    if (!_who || Game::Context()->name() == "contextPlay")
        return;
    if (const auto card = makeScreen("ModalPlayerCard", {_who->id(), false, false}))
        ModalStack::Show(card);
}
