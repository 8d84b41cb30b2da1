/*
 * Wraps the server's records of a tournament and of an entry, whose values are converted from the
 * stored map when they are read. A tournament also sends its own commands: it keeps the last info
 * answer for a while, and passes a new entry on to the shared list as well as to itself. Callbacks
 * wait in the tournament until the answer comes, one for each kind of command.
 */
#include "clubs/membership/Alliance.h"
#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "core/time/ServerTime.h"
#include "core/time/StillAhead.h"
#include "data/player/User.h"
#include "data/tables/TypeSelect.h"
#include "engine/value/Convert.h"
#include "engine/value/Json.h"
#include "progression/tournaments/TournamentSync.h"
#include "server/commands/catalogue/EventCommands.h"

using namespace engine;

// --- A tournament ---

TournamentSync::Tournament::Tournament(const ValueMap &dictionary)
    : _dictionary(dictionary),
      _type(TypeSelect::Select("tournaments", number("type"))),
      _leaders(ValueList()),
      _cacheTime(Helpers::settingInt("tournament_cache_time", 120)) {}

int TournamentSync::Tournament::number(std::string_view key) const {
    // The constructor already calls this to find the type's row, so `_dictionary` must stay
    // declared before `_type`.
    return convert::toInt32(_dictionary[key]);
}

int TournamentSync::Tournament::typeId() const {
    return _type ? _type->id() : 0;
}

bool TournamentSync::Tournament::hasJoin() {
    // Only entries of clubs can lapse: one goes when the player has no club or is in one with
    // another id. An entry of the player stays.
    if (_join && _type && _type->getString("object") == "alliance")
        if (const auto club = Game::Me()->alliance(); !club || club->id() != _join->joinObjectId())
            _join = nullptr;
    return _join != nullptr;
}

void TournamentSync::Tournament::tournamentInfo(Answer callback, bool getFriends, bool getGlobalLeaders) {
    if (_cachedInfo && Helpers::IsRecent(_cacheLastTime, _cacheTime)) {
        // Here the callback runs before this method returns, unlike after a request.
        if (callback)
            callback(_cachedInfo);
        return;
    }
    _infoCallback = std::move(callback);
    // The tournament keeps the request, and that keeps its callback: which must let go of the tournament.
    const auto asker = std::make_shared<TournamentRef>(shared_from_this());
    ServerBase::Tournament1Info(id(), typeId(), getFriends, getGlobalLeaders,
                                [asker](const auto &request) { std::exchange(*asker, nullptr)->gotInfo(request); });
}

void TournamentSync::Tournament::gotInfo(const ServerRequest::Ref &request) {
    _cachedInfo = request;
    _cacheLastTime = ServerTime::Now();
    // A refusal is kept for reuse too, but leaves the leaders of the last success in place.
    if (request->succeeded())
        _leaders = ListOrNone(request->parsed()["leaders"]);
    // Taken out before the call, so that the callback runs once and may itself ask again without
    // its new callback being wiped.
    if (const Answer callback = std::exchange(_infoCallback, nullptr))
        callback(request);
}

void TournamentSync::Tournament::joinTournament(Answer callback) {
    _joinCallback = std::move(callback);
    // The tournament doesn't keep this request, so the callback can simply hold the tournament
    // until the answer has come.
    ServerBase::Tournament1Join(id(), [asker = shared_from_this()](const auto &request) { asker->gotJoin(request); });
}

void TournamentSync::Tournament::gotJoin(const ServerRequest::Ref &request) {
    constexpr int alsoAccepted = -4;
    const Value &answer = request->parsed();
    const bool accepted = request->succeeded() || convert::toInt32(answer["code"]) == alsoAccepted;
    // Being accepted isn't enough: even with the code -4 the answer must say "1" under "joined"
    // before an entry is stored.
    if (!accepted || convert::toText(answer["joined"]) != "1")
        return;
    keepJoin(answer["join"]);
    _join = std::make_shared<Join>(typeId(), answer["join"].map());
    if (const Answer callback = std::exchange(_joinCallback, nullptr))
        callback(request);
}

// --- An entry ---

TournamentSync::Join::Join(int tournamentType, const ValueMap &dictionary)
    : _dictionary(dictionary), _tournamentType(tournamentType) {
    // The field holds JSON as text within the record. If it doesn't decode to a map, `_objectData`
    // stays none.
    if (const Value data = json::decode(convert::toText(dictionary["object_data"])); data.isMap())
        _objectData = data;
}

float TournamentSync::Join::score() const {
    return convert::toFloat(_dictionary["score"]);
}

std::string TournamentSync::Join::joinObjectId() const {
    return convert::toText(_dictionary["object_id"]);
}

int TournamentSync::Join::tournamentId() const {
    return convert::toInt32(_dictionary["tournament_id"]);
}

int TournamentSync::Join::league() const {
    return convert::toInt32(_dictionary["league"]);
}

std::shared_ptr<TypeRow> TournamentSync::Join::leagueType() const {
    const auto leagues = TypeSelect::Select("tournament_leagues");
    if (!leagues)
        return nullptr;
    // The column "tournament_id" is matched with the tournament's type, not with the id of the
    // single tournament that `tournamentId` gives.
    return leagues->where("tournament_id", "=", _tournamentType)->where("league_id", "=", league())->first();
}

int TournamentSync::Join::room() const {
    return convert::toInt32(_dictionary["room"]);
}
