/*
 * Keeps the server's lists of tournaments and entries in one place that outlives the single
 * component, and builds each component's own objects from them. A component uses the lists from
 * the start of the game if they are fresh and belong to the same player, and asks the server
 * otherwise. Its two states let one request run at a time: wishes that come meanwhile are queued,
 * and the idle state turns the queue into the next request.
 */
#include "progression/tournaments/TournamentSync.h"

#include "core/contexts/Game.h"
#include "core/states/WhileIn.h"
#include "core/time/ServerTime.h"
#include "core/time/StillAhead.h"
#include "data/player/User.h"
#include "engine/base/Static.h"
#include "engine/object/Register.h"
#include "engine/value/Convert.h"
#include "server/commands/catalogue/EventCommands.h"

using namespace engine;

namespace {

constexpr int firstAnswerLasts = 30; // seconds

// The server's last answer.
struct Lists {
    std::string _KnownID; // of the player for whom it was asked
    ValueList _Tournaments;
    ValueList _Joins;
    int _NextSync = 0;
};
Static<Lists> kept;

void fetch(ServerRequest::Callback callback) {
    // Noted when asking, so that lists fetched for one player aren't taken over by a component
    // made for another.
    kept->_KnownID = Game::Me()->id();
    ServerBase::Tournament1Sync(std::move(callback));
}

// False for a failed command, which changes nothing.
bool keepLists(const ServerRequest &request) {
    if (!request.parsed().map().has("tournaments"))
        return false;
    kept->_Tournaments = request.parsed()["tournaments"].list();
    kept->_Joins = request.parsed()["joins"].list();
    return true;
}

} // namespace

struct TournamentSync::StateProcessing : ParentState<TournamentSync> {
    void sync(std::vector<Callback> callbacks) {
        fetch(whileIn(*this, [this, callbacks](const ServerRequest::Ref &request) { gotAnswer(*request, callbacks); }));
    }
    void gotAnswer(const ServerRequest &request, const std::vector<Callback> &callbacks);
};

struct TournamentSync::StateIdle : ParentState<TournamentSync> {
    void enter(const ValueMap &) override {
        // A queued null callback counts as well: it asks for a sync without wanting to hear of it.
        // The queue is emptied before the request, so later wishes go to the sync after this one.
        if (!_m->_syncCallback.empty())
            toState<StateProcessing>()->sync(std::exchange(_m->_syncCallback, {}));
    }
};

void TournamentSync::StateProcessing::gotAnswer(const ServerRequest &request, const std::vector<Callback> &callbacks) {
    if (keepLists(request))
        guarded([&] { _m->processServerData(nullptr); });
    // Runs after a failed command too, so nobody waits for good. The state is still processing
    // here, so a callback that asks for a sync is queued and served on the return to idle.
    for (const Callback &callback : callbacks)
        if (callback)
            guarded(callback);
    // The callbacks may have brought the component to its end, so it is checked before the state
    // changes.
    if (_m)
        toState<StateIdle>();
}

REGISTER(TournamentSync, MonoStateMachine) {
    state<StateIdle>("StateIdle");
    state<StateProcessing>("StateProcessing");
}

void TournamentSync::BootStrap(const Callback &callback) {
    fetch([callback](const ServerRequest::Ref &request) {
        // Only a usable answer starts the period: one that comes at 1000 serves until 1030. After
        // a failure the first component asks for itself.
        if (keepLists(*request))
            kept->_NextSync = ServerTime::Now() + firstAnswerLasts;
        callback();
    });
}

void TournamentSync::onCreation() {
    MonoStateMachine::onCreation();
    // Must come before the sync, which sends a request only from the idle state and would
    // otherwise just queue.
    toState<StateIdle>();
    const bool isUpToDate = Helpers::IsStillAhead(kept->_NextSync, firstAnswerLasts);
    if (!isUpToDate || kept->_KnownID != Game::Me()->id() || kept->_Tournaments.empty())
        syncTournaments(nullptr);
    else
        processServerData(nullptr);
}

void TournamentSync::syncTournaments(Callback callback) {
    if (isIn<StateIdle>())
        toState<StateProcessing>()->sync({std::move(callback)});
    else
        _syncCallback.push_back(std::move(callback));
}

void TournamentSync::processServerData(const Callback &callback) {
    for (const Value &record : kept->_Tournaments) {
        const auto made = std::make_shared<Tournament>(record.map());
        // A known id gets its new object in the old place, which keeps the order; a new id goes to
        // the end. Tournaments that the lists no longer name remain. Whoever holds an earlier
        // object keeps that one, without the new data.
        const auto known = std::ranges::find(_tournaments, made->id(), &Tournament::id);
        (known == _tournaments.end() ? _tournaments.emplace_back() : *known) = made;
    }
    // Comes after the tournaments, as the new objects have no entry yet. If several entries name
    // one tournament, the first that `hasJoin` accepts stays.
    for (const Value &record : kept->_Joins) {
        const Value id = record["tournament_id"];
        const TournamentRef tournament = id.isNone() ? nullptr : findCurrentTournamentWithId(convert::toInt32(id));
        if (tournament && !tournament->hasJoin())
            tournament->setJoin(std::make_shared<Join>(tournament->typeId(), record.map()));
    }
    if (callback)
        callback();
}

void TournamentSync::keepJoin(const Value &join) {
    // Without this, an entry made since the last sync would be lost when `processServerData` next
    // replaces the tournament's object.
    kept->_Joins.add(join);
}

// --- Queries ---

TournamentSync::TournamentRef TournamentSync::findCurrentTournamentWithId(int id) const {
    const auto found = std::ranges::find(_tournaments, id, &Tournament::id);
    return found == _tournaments.end() ? nullptr : *found;
}

TournamentSync::TournamentRef TournamentSync::findCurrentTournamentByType(int type) const {
    const Tournaments found = findCurrentTournamentsByType(type);
    return found.empty() ? nullptr : found.front();
}

TournamentSync::Tournaments TournamentSync::findCurrentTournamentsByType(int type) const {
    Tournaments found;
    // The row is checked because `typeId` gives 0 without one, which would match a search for type
    // 0. A start time of 0 is accepted here, though `isRunning` refuses it.
    for (const TournamentRef &each : _tournaments)
        if (each->type() && each->typeId() == type && each->startedTime() >= 0 && each->endedTime() == 0)
            found.push_back(each);
    return found;
}

TournamentSync::Tournaments TournamentSync::getJoinedTournaments() const {
    Tournaments found;
    for (const TournamentRef &each : _tournaments)
        if (each->hasJoin() && each->startedTime() >= 0 && each->endedTime() == -1)
            found.push_back(each);
    return found;
}
