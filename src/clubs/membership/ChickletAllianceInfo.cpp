/*
 * Turns a member's row into the texts and buttons of one cell, and sends the commands behind those
 * buttons. process stores the row, the id and both ranks, which the taps rely on, so it has to run
 * before them. An answered command mostly ends in refresh, which dispatches the current row again
 * and so works out the texts and permissions anew, or removes the cell. A promotion that costs the
 * player's own rank leaves the whole modal instead.
 */
#include "clubs/membership/ChickletAllianceInfo.h"

#include "clubs/membership/Alliance.h"
#include "core/contexts/Game.h"
#include "core/values/Formatting.h"
#include "data/player/User.h"
#include "data/rows/MarrowenAuthorityServer.h"
#include "data/tables/LocalizationLoader.h"
#include "engine/draw/Image.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "server/commands/catalogue/ClubCommands.h"
#include "social/profile/ModalPlayerCard.h"
#include "social/profile/OnlineMarker.h"
#include "social/profile/PlayerFields.h"
#include "ui/binding/TieInDispatcher.h"
#include "ui/dialogs/Asking.h"
#include "ui/lists/MonoTray.h"
#include "ui/modals/ModalStack.h"

using namespace engine;

REGISTER(ChickletAllianceInfo, MonoChicklet) {
    field("_promoteButton", &ChickletAllianceInfo::_promoteButton).required();
    field("_demoteButton", &ChickletAllianceInfo::_demoteButton).required();
    field("_kickButton", &ChickletAllianceInfo::_kickButton).required();
    field("_onlineStatus", &ChickletAllianceInfo::_onlineStatus).required();
    field("_onlineStatusDisplay", &ChickletAllianceInfo::_onlineStatusDisplay).required();
    method("tapKick", &ChickletAllianceInfo::tapKick);
    method("tapPromote", &ChickletAllianceInfo::tapPromote);
    method("tapDemote", &ChickletAllianceInfo::tapDemote);
    method("tapAvatar", &ChickletAllianceInfo::tapAvatar);
}

TieInDataSource ChickletAllianceInfo::process(TieInDataSource member) {
    const auto row = member.marrowenRow();
    const auto club = Game::Me()->alliance();
    _d = member;
    _id = row->getInt("userid");
    _rank = row->getInt("rank");
    // Without a club the player counts as rank 0, the same as an outsider.
    _myUserRank = ClubRank(club ? club->rank() : 0);

    const auto who = MarrowenAuthorityServer::Singleton().get<User>(std::to_string(_id));
    PlayerFields::fill(member, *who);
    // Set after fill, so that the name in the club's row is the one that stands.
    member.set("name", row->nativeData()["name"]);
    member.set("rank", ClubRank(_rank).name());
    member.set("isMe", who->id() == Game::Me()->id());
    member.set("online", OnlineMarker::show(*_onlineStatus, *_onlineStatusDisplay, row->getInt("last_active"),
                                            OnlineMarker::AtLimit::Online));
    const auto counter = [&](std::string_view key, std::string_view column) {
        // eventCounter gives 0 for a row left over from another event, so such a member shows no
        // draws or completions for this one.
        return LocalizationLoader::GetLocalized(key, {Helpers::Grouped(Alliance::eventCounter(*row, column))});
    };
    member.set("drawCount", counter("Source.CARD_DRAWS", "draws"));
    member.set("completionCount", counter("Source.COMPLETIONS_COUNT", "collection_completions"));
    determinePermissions();
    return member;
}

void ChickletAllianceInfo::determinePermissions() {
    const MarrowenRow &member = *_d.marrowenRow();
    // Each button depends on the player's rank and the member's row together, so all three are set
    // anew whenever either may have changed.
    _kickButton->setActive(_myUserRank.mayKick(member));
    _demoteButton->setActive(_myUserRank.mayDemote(member));
    _promoteButton->setActive(_myUserRank.mayPromote(member));
}

std::string ChickletAllianceInfo::question(std::string_view key) const {
    return LocalizationLoader::GetLocalized(key, {_d.getPlain("name")});
}

void ChickletAllianceInfo::tapKick() {
    Asking::confirm(*this, question("Source.KICK_CONFIRM"), [this] {
        // Success and refusal both end in refresh: the rows decide whether the member is still
        // there, not the answer.
        const auto answered = [this](const auto &) { refresh(); };
        ServerBase::AllianceKick(_id, Asking::successOrMessage(*this, answered, answered));
    });
}

void ChickletAllianceInfo::tapDemote() {
    // promoteDone serves demotions too. A promotion that was warned about but never confirmed
    // would leave this true, and the demotion would then close the modal.
    _demoted = false;
    // Ranks move one step at a time: a member of rank 3 is sent as 2.
    Asking::confirm(*this, question("Source.DEMOTE_CONFIRM"), [this] { sendRank(_rank - 1); });
}

void ChickletAllianceInfo::tapPromote() {
    const auto club = Game::Me()->alliance();
    std::string body = question("Source.PROMOTE_CONFIRM");
    // Settled at the tap, before the ranks change, and kept for promoteDone, which runs after the
    // answer.
    _demoted = club && _myUserRank.isLostByPromoting(*_d.marrowenRow(), *club);
    if (_demoted)
        body += "\n\n" + LocalizationLoader::GetLocalized("Source.RANK_LOSS_WARNING", {_myUserRank.name()});
    Asking::confirm(*this, body, [this] { confirmPromote(); });
}

void ChickletAllianceInfo::sendRank(int rank) {
    const auto done = [this](const auto &) { promoteDone(); };
    const auto refused = [this](const auto &) { refresh(); };
    ServerBase::AllianceSetRank(_id, rank, Asking::successOrMessage(*this, done, refused));
}

void ChickletAllianceInfo::promoteDone() {
    if (_demoted)
        object().componentAbove<StackableModal>()->leave();
    else
        refresh();
}

void ChickletAllianceInfo::refresh() {
    const auto club = Game::Me()->alliance();
    // The row is looked up again by id, as the one stored by process may be out of date. Without a
    // club, or without a row for that id, the member counts as gone.
    if (const auto row = club ? club->getRowSet("members")->get({_id}) : nullptr)
        return object().component<TieInDispatcher>()->dispatch(row);
    // Out of the tray first, so that it doesn't hold on to a destroyed object.
    object().componentAbove<MonoTray>()->remove(&object());
    object().destroy();
}

void ChickletAllianceInfo::tapAvatar() {
    ModalStack::Show(ModalPlayerCard::Make(std::to_string(_id), false, false));
}
