/*
 * Fills two lists as the modal opens: the club standings of one week, asked of the server, and the
 * scores of the player's club mates, read from rows already at hand. The two buttons shift a
 * shared week offset and run the same request again, and its answer settles the heading and which
 * button comes back. The mates' scores are filled once and stay with the running event, whatever
 * week the standings show.
 */
#include "clubs/leaderboard/ModalAllianceLeaderboard.h"

#include "clubs/membership/Alliance.h"
#include "core/contexts/Game.h"
#include "core/values/Formatting.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRow.h"
#include "data/rows/MarrowenRowSet.h"
#include "data/tables/LocalizationLoader.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "events/schedule/EventSync.h"
#include "server/commands/catalogue/EventCommands.h"
#include "ui/lists/ListLoader.h"
#include "ui/lists/MonoTray.h"

using namespace engine;

REGISTER(ModalAllianceLeaderboard, StackableModal) {
    field("_gridClubs", &ModalAllianceLeaderboard::_gridClubs).required();
    field("_gridContribs", &ModalAllianceLeaderboard::_gridContribs).required();
    field("_buttonLeftClubs", &ModalAllianceLeaderboard::_buttonLeftClubs).required();
    field("_buttonRightClubs", &ModalAllianceLeaderboard::_buttonRightClubs).required();
    field("_currentText", &ModalAllianceLeaderboard::_currentText).required();
    method("tapLeftClubs", &ModalAllianceLeaderboard::tapLeftClubs);
    method("tapRightClubs", &ModalAllianceLeaderboard::tapRightClubs);
}

Ref<StackableModal> ModalAllianceLeaderboard::Make() {
    return open<ModalAllianceLeaderboard>("modal/modalAllianceLeaderboard");
}

void ModalAllianceLeaderboard::onMake() {
    fillClubs();
    fillContribs();
}

void ModalAllianceLeaderboard::tapLeftClubs() {
    ++_clubOffset;
    fillClubs();
}

void ModalAllianceLeaderboard::tapRightClubs() {
    --_clubOffset;
    fillClubs();
}

void ModalAllianceLeaderboard::fillClubs() {
    constexpr int clubsShown = 25;
    // Both go off until the answer is in, so that no tap can shift the offset while its standings
    // are still loading.
    _buttonLeftClubs->setActive(false);
    _buttonRightClubs->setActive(false);
    _gridClubs->load([this] {
        ServerBase::EventLeadersByType(
            EventType::ClubCollection,
            {this, [this](const ServerRequest::Ref &request) { gotClubLeaders(request->parsed()); }}, _clubOffset,
            clubsShown, true, false);
    });
}

void ModalAllianceLeaderboard::gotClubLeaders(const Value &answer) {
    if (!answer["scores"].isList())
        return _gridClubs->failed();
    MonoTray &clubs = _gridClubs->loaded();
    clubs.fillWith(answer["scores"].list());
    // The player's club gets a row of its own below the top only when it isn't among the rows just
    // filled. With in_top at 1 it is there already, and a second row would show it twice.
    if (reading::integer(answer["in_top"]) != 1 && answer["me"].isMap() && Game::Me()->alliance())
        clubs.addDefaultChicklet(answer["me"].map());
    enableClubButtons(answer);
}

void ModalAllianceLeaderboard::enableClubButtons(const Value &answer) {
    constexpr int none = -1;
    // An event id of -1 means that there is no such week. An answer with prev_event_id 12 and
    // next_event_id -1 is the running week: it gets the localized words instead of its end date,
    // and just the left button.
    const bool isThisWeek = reading::integer(answer["next_event_id"]) == none;
    _currentText->setText(isThisWeek ? LocalizationLoader::GetLocalized("Source.CURRENT_WEEK")
                                     : Helpers::DateToHuman(convert::toDouble(answer["endTime"]),
                                                            LocalizationLoader::GetLocalized("Source.SHORT_DATE")));
    _buttonLeftClubs->setActive(reading::integer(answer["prev_event_id"]) != none);
    _buttonRightClubs->setActive(!isThisWeek);
}

void ModalAllianceLeaderboard::fillContribs() {
    const auto week = EventSync::Current(EventType::ClubCollection);
    // Without a club or a running event nothing is filled, yet the messages below are still
    // brought up to date.
    if (const auto club = Game::Me()->alliance(); club && week)
        _gridContribs->fillWith(club->getRowSet("members")
                                    ->where("schedule_id", "=", week->schedulerId())
                                    ->where("event_score", ">", 0)
                                    ->sort("event_score", true));
    _gridContribs->updateMessages();
}
