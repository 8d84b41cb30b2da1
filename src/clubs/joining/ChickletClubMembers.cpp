/*
 * Fills a member's row for the club's card from three sources: the user object, the rank table and
 * the week's event counters. The user found in process is kept for tapMe, which needs its id.
 */
#include "clubs/joining/ChickletClubMembers.h"

#include "clubs/membership/Alliance.h"
#include "core/values/Formatting.h"
#include "data/player/User.h"
#include "data/rows/MarrowenAuthorityServer.h"
#include "data/tables/TypeRow.h"
#include "data/tables/TypeSelect.h"
#include "engine/object/Register.h"
#include "social/profile/ModalPlayerCard.h"
#include "social/profile/PlayerFields.h"
#include "ui/modals/ModalStack.h"

using namespace engine;

REGISTER(ChickletClubMembers, MonoChicklet) {
    method("tapMe", &ChickletClubMembers::tapMe);
}

TieInDataSource ChickletClubMembers::process(TieInDataSource member) {
    _who = MarrowenAuthorityServer::Singleton().get<User>(member.getString("userid"));
    PlayerFields::fill(member, *_who);
    // A rank that the table doesn't know gives an empty text instead of stopping the whole row.
    const auto rank = TypeSelect::Select("alliance_ranks", member.getInt("rank"));
    member.set("rankText", rank ? rank->getString("name") : "");
    member.set("cardsCalled", Helpers::Grouped(Alliance::eventCounter(*member.marrowenRow(), "draws")));
    return member;
}

void ChickletClubMembers::tapMe() {
    ModalStack::Show(ModalPlayerCard::Make(_who->id(), false, false));
}
