/*
 * Turns a user id into a face and keeps that user for the tap. The data comes from
 * ChickletTournamentTier::showFriends, which passes nothing but "userid".
 */
#include "progression/tournaments/ChickletTierFriends.h"

#include "data/player/User.h"
#include "data/rows/MarrowenAuthorityServer.h"
#include "engine/object/Register.h"
#include "ui/bars/ScreensByName.h"
#include "ui/modals/ModalStack.h"

using namespace engine;

REGISTER(ChickletTierFriends, MonoChicklet) {
    method("tapMe", &ChickletTierFriends::tapMe);
}

TieInDataSource ChickletTierFriends::process(TieInDataSource data) {
    _who = MarrowenAuthorityServer::Singleton().get<User>(data.getString("userid"));
    data.set("avatar", _who->id());
    return data;
}

void ChickletTierFriends::tapMe() {
    // This card goes on the stack, unlike the one that a past winner's cell opens.
    ModalStack::Show(makeScreen("ModalPlayerCard", {_who->id(), false, false}));
}
