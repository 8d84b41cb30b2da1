/*
 * Finds the member with the most draws in the current club event and shows the name, the avatar
 * and the count, with the player's own count if someone else leads. `created` only keeps the
 * club's member rows; `gotMembers` shows them and repeats that on each update. The whole choice is
 * made anew each time, but avatar and count are set again only if they changed.
 */
#include "clubs/draws/DrawCallLeader.h"

#include "clubs/membership/Alliance.h"
#include "core/contexts/Game.h"
#include "core/values/Formatting.h"
#include "data/player/User.h"
#include "data/rows/MarrowenAuthority.h"
#include "data/rows/MarrowenRowSet.h"
#include "data/tables/LocalizationLoader.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "events/schedule/EventSync.h"
#include "social/profile/ModalPlayerCard.h"
#include "social/profile/SharedAvatar.h"
#include "ui/modals/ModalStack.h"

using namespace engine;

static std::string ownDrawsInWords(int draws) {
    return draws == 1 ? LocalizationLoader::GetLocalized("Source.CLUB_DRAW_ONE")
                      : LocalizationLoader::GetLocalized("Source.CLUB_DRAW_MANY", {Helpers::Grouped(draws)});
}

REGISTER(DrawCallLeader, Component) {
    field("_leaderCalls", &DrawCallLeader::_leaderCalls).required();
    field("_yourCalls", &DrawCallLeader::_yourCalls).required();
    field("_leaderName", &DrawCallLeader::_leaderName).required();
    field("_avatarArea", &DrawCallLeader::_avatarArea).required();
    field("_avatar", &DrawCallLeader::_avatar);
    method("tapLeader", &DrawCallLeader::tapLeader);
}

void DrawCallLeader::created() {
    if (const auto club = Game::Me()->alliance())
        _members = (*club)["members"];
}

void DrawCallLeader::gotMembers() {
    // Null for a player without a club.
    if (!_members)
        return;
    processAvatar();
    _memberUpdate = _members->onUpdate.add(this, [this](const auto &) { processAvatar(); });
}

void DrawCallLeader::processAvatar() {
    const auto event = EventSync::Current(EventType::ClubCollection);
    std::shared_ptr<MarrowenRow> first, own;
    for (const auto &member : *_members) {
        // A count from another event doesn't compete. Without a current event nobody does, and the
        // place is vacant.
        if (!event || member->getInt("schedule_id") != event->schedulerId())
            continue;
        // A tie stays with the earlier row: of 7, 9 and 9 draws, the second member leads. Even a
        // member with 0 draws can lead.
        if (!first || member->getInt("draws") > first->getInt("draws"))
            first = member;
        if (member->getString("userid") == Game::Me()->id())
            own = member;
    }
    _avatarArea->setActive(first != nullptr);
    _yourCalls->setText(own && own != first ? ownDrawsInWords(own->getInt("draws")) : "");
    if (first)
        return showLeader(Game::Me()->authority().get<User>(first->getString("userid")), first->getInt("draws"));
    // Forgotten because the texts are overwritten here. Should the same member lead again,
    // `showLeader` sees a change and resets `_knownCalls`, so that an unchanged count is written
    // too.
    _knownLeader = nullptr;
    _leaderName->setText(LocalizationLoader::GetLocalized("Source.VACANT"));
    _leaderCalls->setText(LocalizationLoader::GetLocalized("Source.NO_DRAWS"));
}

void DrawCallLeader::showLeader(const std::shared_ptr<User> &leader, int draws) {
    if (std::exchange(_knownLeader, leader) != leader) {
        if (!_avatar)
            _avatar = _avatarArea->componentBelow<SharedAvatar>();
        _avatar->updateImage(leader->id());
        _knownCalls = -1;
    }
    // The leader's own row may come later than the row of the membership.
    _leaderName->setText(leader->name());
    if (std::exchange(_knownCalls, draws) != draws)
        _leaderCalls->setText(LocalizationLoader::GetLocalized("Source.CARD_DRAWS", {Helpers::Grouped(draws)}));
}

void DrawCallLeader::tapLeader() {
    if (_knownLeader)
        ModalStack::Show(ModalPlayerCard::Make(_knownLeader, false, false));
}
