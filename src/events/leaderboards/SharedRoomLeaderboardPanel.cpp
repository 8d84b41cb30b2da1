/*
 * Shows an event's standings, or tells a player without a club how to take part in a club event.
 * detectState makes that choice. For the standings, the inherited states set the panel up and then
 * call showEvent, which loads the list and hands the server's answer to showStandings. The view
 * without a club runs its own timer, _tClub, beside the inherited one, and close has to stop both.
 */
#include "events/leaderboards/SharedRoomLeaderboardPanel.h"

#include "clubs/joining/ModalAllianceCard.h"
#include "clubs/joining/ModalAllianceSearch.h"
#include "clubs/membership/Alliance.h"
#include "core/contexts/Game.h"
#include "core/creation/Content.h"
#include "core/time/TickingTimer.h"
#include "data/player/User.h"
#include "data/tables/LocalizationLoader.h"
#include "data/tables/TypeSelect.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "events/panels/ModalEvents.h"
#include "server/commands/catalogue/EventCommands.h"
#include "ui/dialogs/ModalMessage.h"
#include "ui/lists/ListLoader.h"
#include "ui/lists/MonoTray.h"
#include "ui/modals/ModalStack.h"

using namespace engine;

REGISTER(SharedRoomLeaderboardPanel, EventPanel) {
    field("_tray", &SharedRoomLeaderboardPanel::_tray).required();
    field("_timeLeftClub", &SharedRoomLeaderboardPanel::_timeLeftClub).required();
    field("_descriptionClub", &SharedRoomLeaderboardPanel::_descriptionClub).required();
    field("_promoImageClub", &SharedRoomLeaderboardPanel::_promoImageClub);
    field("_buttonPlay", &SharedRoomLeaderboardPanel::_buttonPlay).required();
    field("_progressBar", &SharedRoomLeaderboardPanel::_progressBar).required();
    method("tapClub", &SharedRoomLeaderboardPanel::tapClub);
    state<StateNotInClub>("StateNotInClub");
}

bool SharedRoomLeaderboardPanel::isOfClubs() const {
    return _eve->type()->getString("object") == "alliance";
}

void SharedRoomLeaderboardPanel::detectState() {
    // Checked ahead of the loading state, so a player without a club gets the advice whether or
    // not the event has begun.
    if (isOfClubs() && !Game::Me()->alliance())
        toState<StateNotInClub>();
    else
        toState<StateLoading>();
}

void SharedRoomLeaderboardPanel::close() {
    EventPanel::close();
    if (_tClub)
        _tClub->dispose();
}

// --- The standings ---

void SharedRoomLeaderboardPanel::showEvent() {
    // The list starts the request through this callback, and showStandings ends its loading with
    // either failed or loaded.
    _tray->load([this] {
        ServerBase::RoomTournamentInfo(_eve->type()->id(), {this, [this](const ServerRequest::Ref &request) {
                                                                showStandings(request->parsed());
                                                            }});
    });
}

void SharedRoomLeaderboardPanel::showStandings(const Value &answer) {
    if (!answer["scores"].isList())
        return _tray->failed();
    MonoTray::DataSources lines;
    bool isMe = false;
    // Adds what the cells need from the event: "event_type" leads a cell to its prizes, and
    // "objectType" tells it whether the line is a club.
    const auto add = [&](ValueMap line) {
        isMe |= reading::integer(line["me"]) == 1;
        line.set("event_type", _eve->type()->id());
        line.set("is_me", line["me"]);
        line.set("objectType", _eve->type()->getString("object"));
        lines.emplace_back(line);
    };
    for (const Value &line : answer["scores"].list())
        add(line.map());
    // The player's own line is added at the end if it is not among the scores. If rank 80 is
    // outside the lines sent, it still appears below them, and it is not shown twice if it is
    // among them.
    if (!isMe && answer["me"].isMap())
        add(answer["me"].map());
    _tray->loaded().fillWith(lines);
    if (isOfClubs())
        showLeague(reading::integer(answer["league"]));
}

void SharedRoomLeaderboardPanel::showLeague(int league) {
    // Runs after setupPanel, so the league's picture replaces the theme's. Without a matching row
    // the theme's stays.
    if (const auto leagues = TypeSelect::Select("event_leagues"))
        if (const auto row =
                leagues->where("event_id", "=", _eve->type()->id())->where("league_id", "=", league)->first())
            Helpers::SetContent(_promoImage, row->getString("sprite"));
}

// --- Without a club ---

void SharedRoomLeaderboardPanel::showNotInClub() {
    // Written once at once, since the timer would leave the text unset until its first tick.
    showTimeUntil(_timeLeftClub, _eve->endTime());
    _tClub = TickingTimer::Make(this, 1, [this] {
        showTimeUntil(_timeLeftClub, _eve->endTime());
        if (_eve->endedAgo() > 1)
            _tClub->dispose();
    });
    showThemePicture(_background, "background");
    showThemePicture(_promoImageClub, "promo_image");
    showThemeText(_descriptionClub, "description");
    // Whoever may join keeps the button and the theme's description.
    if (mayJoinClub())
        return;
    _progressBar->setActive(true);
    _buttonPlay->setActive(false);
    // Must follow showThemeText, which would otherwise overwrite the advice.
    _descriptionClub->setText(clubAdvice());
}

void SharedRoomLeaderboardPanel::tapClub() {
    const auto club = Game::Me()->alliance();
    // Asks for the club anew, as it may have changed since the panel was opened. A member gets
    // through even if the condition for joining is not met.
    if (!club && !mayJoinClub()) {
        ModalMessage::Make(clubAdvice(), nullptr, true);
        return;
    }
    ModalStack::Show(club ? ModalAllianceCard::Make(club->id()) : ModalAllianceSearch::Make());
    ModalEvents::CloseOpen();
}
