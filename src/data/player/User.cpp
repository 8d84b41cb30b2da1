/*
 * Derives what the game shows of a player from the row columns, the game tables and the event that
 * runs now. Most of it is worked out at each call; the tournament's tiers and the lobby's style
 * are remembered in the object. The streak, the messages and the missions are read from the
 * signed-in player, even when another User is asked.
 */
#include "data/player/User.h"

#include "clubs/membership/Alliance.h"
#include "contract/Currency.h"
#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "core/time/ServerTime.h"
#include "core/time/StillAhead.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/Progress.h"
#include "data/rows/MarrowenAuthorityServer.h"
#include "data/tables/TypeSelect.h"
#include "engine/value/Convert.h"
#include "events/schedule/EventSync.h"
#include "server/commands/catalogue/EventCommands.h"

using namespace engine;

namespace {

// A row set that the player doesn't have counts as 0.
int countWhere(const MarrowenObject &player, std::string_view rowSet, std::string_view column, const Value &value) {
    const auto rows = player.getRowSet(rowSet);
    return rows ? int(rows->where(column, MarrowenRowSet::Equals, value)->count()) : 0;
}

// Club cards, and those that club mates have drawn for the player. Both wait in the lobby's club tile.
int cardsToDraw(User &player) {
    if (!Helpers::FeatureIsUnlocked(Feature::LobbyClub))
        return 0;
    const auto currencies = player.getRowSet("currencies");
    const auto own = player.personal();
    return (currencies ? currencies->getOrCreate({Currency::ClubDraws})->getInt("amount") : 0) +
           (own ? own->getInt("pending_draw_count") : 0);
}

// Missions that are done and whose reward still waits. Without their board in the lobby, nobody can take it.
int claimableMissions(const MarrowenObject &player) {
    const auto missions = player.getRowSet("missions");
    if (!missions || !Helpers::FeatureIsUnlocked(Feature::Missions))
        return 0;
    // Each condition that is met adds 1, since canAfford gives a bool.
    int count = 0;
    // Looking at a condition may make rows: the walk goes over what was there before.
    for (const auto &mission : missions->where("active", "=", "1")->where("claimed", "=", "0")->rows())
        if (const auto type = mission->type())
            count += MarrowenML::Make(type->getJsonList("requires"))->canAfford(); // without any, it is met
    return count;
}

} // namespace

std::shared_ptr<Alliance> User::alliance() const {
    const int id = getInt("alliance");
    // An alliance of 0 stands for no club.
    return id == 0 ? nullptr : MarrowenAuthorityServer::Singleton().get<Alliance>(std::to_string(id));
}

std::string User::name() const {
    return convert::toText(val("name"));
}

std::shared_ptr<TypeRow> User::cardBack() const {
    // A player without a choice has 0 here and gets card back 1.
    return TypeSelect::Select("card_backs", std::max(1, getInt("card_back")));
}

void User::dailyLevel(const std::function<void(int)> &callback) const {
    const auto event = EventSync::Current(EventType::SoloTournament);
    // The saved level belongs to the event whose id was saved with it. With level 4 of event 7
    // while event 8 runs, the answer is 1.
    callback(event && event->id() == getInt("daily_level_event") ? std::max(1, getInt("daily_level")) : 1);
}

int User::streakTimeLeft() {
    const auto me = Game::Me();
    // A streak that has ended would give a negative number, so it is held at 0. Without a player
    // it is 0 too.
    return me ? convert::toInt32(std::max(0.0, double(me->getInt("streak_ends")) - ServerTime::get())) : 0;
}

int User::streakLength() {
    // Game::Me() can be used unchecked here, because time is left only if there is a player.
    return streakTimeLeft() == 0 ? 0 : Game::Me()->getInt("streak");
}

void User::tierInfo(GotData gotData) {
    const auto tournament = EventSync::Current(EventType::SoloTournament);
    // Age alone isn't enough: when a tournament starts at 1000, an answer from 990 speaks of the
    // one before, though at 1005 it is just 15 seconds old.
    const bool isOfEarlierTournament = tournament && _tierInfoTime < tournament->startTime();
    if (_tierInfo && Helpers::IsRecent(_tierInfoTime, 61) && !isOfEarlierTournament) {
        // A remembered answer is handed over before this method returns, a new one when the server
        // has replied. Callers must cope with both.
        gotData(_tierInfo);
        return;
    }
    // The player keeps the request, and that keeps its callback: what the caller holds must go with the answer.
    const auto asked = std::make_shared<GotData>(std::move(gotData));
    // The weak pointer tells whether the player still lives; `this` may be touched only after that
    // check. If the player is gone, the callback isn't called.
    const auto answered = [this, player = weak_from_this(), asked](const ServerRequest::Ref &request) {
        if (player.expired())
            return;
        // A failure isn't remembered, so the next call asks again, but the caller still gets the
        // failed request.
        _tierInfo = request->succeeded() ? request : nullptr;
        _tierInfoTime = ServerTime::Now();
        // Taking the callback out before calling it frees what it holds as soon as it returns.
        std::exchange(*asked, nullptr)(request);
    };
    ServerBase::EventTierInfoByType(EventType::SoloTournament, false, answered);
}

int User::pendingLobbyActions() {
    // Friend requests and cards are counted for this player, messages and missions for the one who
    // plays.
    std::int64_t count = countWhere(*this, "friends", "state", "Asked") + cardsToDraw(*this);
    if (const auto me = Game::Me())
        count += countWhere(*me, "messages", "read_time", 0) + claimableMissions(*me);
    return convert::toInt32(count);
}

std::shared_ptr<TypeRow> User::getLobby() {
    const auto style = [](int id) { return TypeSelect::Select("lobby_variants", id); };
    const auto me = Game::Me();
    if (const int forced = me ? me->getInt("force_lobby") : 0; forced > 0 && isDev())
        return style(forced);
    const int usual = Helpers::settingInt("default_lobby", 1);
    // Without the events no theme can be known, so the last style stays and the lobby doesn't jump
    // back to the usual one.
    if (!Game::Context<EventSync>())
        return _lastSetLobbyStyle ? _lastSetLobbyStyle : style(usual);
    const auto theme = EventSync::Current(EventType::LobbyTheme);
    // Remembered for the case above. A developer's forced lobby returns earlier and is not
    // remembered.
    return _lastSetLobbyStyle = style(theme ? theme->subType() : usual);
}

std::shared_ptr<MarrowenMLNode> User::convertPowerupsToGeneric(std::shared_ptr<MarrowenMLNode> payout) const {
    return payout;
}
