/*
 * Adds to a member's row the avatar, rank and completions text that the cell shows, and keeps the
 * user for the tap.
 */
#include "clubs/event/ChickletDrawLeaders.h"

#include "data/player/User.h"
#include "data/rows/MarrowenAuthorityServer.h"
#include "engine/object/Register.h"
#include "social/profile/ModalPlayerCard.h"
#include "ui/binding/TieInDataSource.h"
#include "ui/modals/ModalStack.h"

using namespace engine;

REGISTER(ChickletDrawLeaders, MonoChicklet) {
    field("_completionsCounter", &ChickletDrawLeaders::_completionsCounter).required();
    method("tapMe", &ChickletDrawLeaders::tapMe);
}

TieInDataSource ChickletDrawLeaders::process(TieInDataSource member) {
    _who = MarrowenAuthorityServer::Singleton().get<User>(member.getString("userid"));
    const int completions = member.getInt("collection_completions");
    member.set("avatar", _who->id());
    // The rank is the cell's place among its siblings, counted from 1, so the order in which the
    // rows are listed decides it.
    member.set("rankText", int(object().siblingIndex()) + 1);
    member.set("completions", "x" + std::to_string(completions));
    // The counter appears from "x2" on; a single completion goes without one.
    _completionsCounter->setActive(completions > 1);
    return member;
}

void ChickletDrawLeaders::tapMe() {
    ModalStack::Show(ModalPlayerCard::Make(_who, false, false));
}
