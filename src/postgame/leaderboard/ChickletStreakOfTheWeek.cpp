#include "postgame/leaderboard/ChickletStreakOfTheWeek.h"

#include "core/contexts/Game.h"
#include "core/creation/PlayerPicture.h"
#include "data/player/User.h"
#include "data/rows/Marrowen.h"
#include "data/rows/MarrowenAuthority.h"
#include "engine/object/Register.h"
#include "server/downloads/RemoteImageLoader.h"
#include "ui/bars/ScreensByName.h"
#include "ui/modals/ModalStack.h"

using namespace engine;

REGISTER(ChickletStreakOfTheWeek, MonoChicklet) {
    field("_avatar", &ChickletStreakOfTheWeek::_avatar).required();
    method("tapMe", &ChickletStreakOfTheWeek::tapMe);
}

TieInDataSource ChickletStreakOfTheWeek::process(TieInDataSource row) {
    _who = Marrowen::GetAuthority(Marrowen::AuthorityType::Server).get<User>(row.getString("objectid"));
    const auto cardBack = _who->cardBack();
    row.set("avatar", _who->id());
    row.set("level", convert::decimals(row.getInt("score"), 0, true));
    row.set("cardImage", cardBack ? cardBack->getString("sprite") : "");
    RemoteImageLoader::LoadImage(_avatar, Helpers::imageURL(_who));
    return row;
}

void ChickletStreakOfTheWeek::tapMe() {
    if (!_who || Game::Context()->name() == "contextPlay")
        return;
    if (const auto card = makeScreen("ModalPlayerCard", {_who->id(), false, false}))
        ModalStack::Current()->push(card, true);
}
