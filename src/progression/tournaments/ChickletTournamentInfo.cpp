/*
 * Completes a row of the leaders' list before it is shown: the user object gives name, level and
 * face, and Place adds what belongs to the rank. The tap reads the id back from the last data
 * shown, so no user is stored here.
 */
#include "progression/tournaments/ChickletTournamentInfo.h"

#include "core/contexts/Game.h"
#include "core/values/Formatting.h"
#include "data/player/User.h"
#include "data/rows/MarrowenAuthorityServer.h"
#include "engine/draw/Image.h"
#include "engine/object/Register.h"
#include "engine/value/Convert.h"
#include "events/leaderboards/Place.h"
#include "ui/bars/ScreensByName.h"
#include "ui/modals/ModalStack.h"

using namespace engine;

REGISTER(ChickletTournamentInfo, MonoChicklet) {
    field("accentImage", &ChickletTournamentInfo::accentImage).required();
    method("tapMe", &ChickletTournamentInfo::tapMe);
}

TieInDataSource ChickletTournamentInfo::process(TieInDataSource leader) {
    const auto who = MarrowenAuthorityServer::Singleton().get<User>(leader.getString("objectid"));
    leader.set("name", who->name());
    leader.set("level", who->level());
    leader.set("avatar", who->id());
    // Kept as a number, because "score" becomes text in the next step while Place::fill still
    // needs the value.
    const std::int64_t score = convert::toInt64(leader.dictionary()["score"]);
    leader.set("score", Helpers::Grouped(score));
    Place::fill(leader, leader.getInt("rank"), score);
    // Compares the objects and not their ids, so it relies on the authority server handing out the
    // same object as Game::Me for the player.
    if (who == Game::Me())
        find<Image>("face")->setSprite(accentImage);
    return leader;
}

void ChickletTournamentInfo::tapMe() {
    ModalStack::Show(makeScreen("ModalPlayerCard", {lastDataSource()->getString("objectid"), false, false}));
}
