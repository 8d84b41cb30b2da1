/*
 * Fills a contributor's row with the user's fields, the score and a place, and highlights the
 * player. The user found in process is kept for the tap, which opens that user's card.
 */
#include "clubs/leaderboard/ChickletTopContributors.h"

#include "core/contexts/Game.h"
#include "core/values/Formatting.h"
#include "data/player/User.h"
#include "data/rows/MarrowenAuthorityServer.h"
#include "engine/object/Register.h"
#include "social/profile/ModalPlayerCard.h"
#include "social/profile/PlayerFields.h"
#include "ui/modals/ModalStack.h"

using namespace engine;

REGISTER(ChickletTopContributors, MonoChicklet) {
    method("tapMe", &ChickletTopContributors::tapMe);
    state<StateDefault>("StateDefault");
    state<StateHighlight>("StateHighlight");
}

TieInDataSource ChickletTopContributors::process(TieInDataSource member) {
    _who = MarrowenAuthorityServer::Singleton().get<User>(member.getString("userid"));
    PlayerFields::fill(member, *_who);
    member.set("scoreText", Helpers::Grouped(member.getInt("event_score")));
    // The place comes from the position in the list, not from the data: the first child has index
    // 0 and shows 1. The rows must therefore arrive already sorted.
    member.set("rankText", int(object().siblingIndex()) + 1);
    if (_who == Game::Me())
        toState<StateHighlight>();
    else
        toState<StateDefault>();
    return member;
}

void ChickletTopContributors::tapMe() {
    ModalStack::Show(ModalPlayerCard::Make(_who->id(), false, false));
}
