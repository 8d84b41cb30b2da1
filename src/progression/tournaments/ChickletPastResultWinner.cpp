/*
 * Fills a winner's cell from a row of the leaders' list: the row brings the id and the score, and
 * the user object adds the name and the face. The user is kept for the tap.
 */
#include "progression/tournaments/ChickletPastResultWinner.h"

#include "core/values/Formatting.h"
#include "data/player/User.h"
#include "data/rows/MarrowenAuthorityServer.h"
#include "engine/object/Register.h"
#include "engine/value/Convert.h"
#include "ui/bars/ScreensByName.h"

using namespace engine;

REGISTER(ChickletPastResultWinner, MonoChicklet) {
    method("tapMe", &ChickletPastResultWinner::tapMe);
}

TieInDataSource ChickletPastResultWinner::process(TieInDataSource winner) {
    _who = MarrowenAuthorityServer::Singleton().get<User>(winner.getString("objectid"));
    // The number is read before the grouped text takes its place under the same key.
    winner.set("score", Helpers::Grouped(convert::toInt64(winner.dictionary()["score"])));
    winner.set("name", _who->name());
    winner.set("avatar", _who->id());
    winner.set("taken", true);
    return winner;
}

// The card comes over the dialog, on no stack, and so needs its close button.
void ChickletPastResultWinner::tapMe() {
    if (_who)
        makeScreen("ModalPlayerCard", {_who->id(), false, true});
}
