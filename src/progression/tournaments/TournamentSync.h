#pragma once

#include "core/states/MonoStateMachine.h"

class ServerRequest;
class TypeRow;

// The game server's tournaments that stand apart from its live events, and the player's entries in them. The daily
// tournament is none of these: see `EventSync`. The lobby's context carries one.
//
// The lists that came during the start serve for half a minute; after that each new component asks the server again.
class TournamentSync : public MonoStateMachine {
    REGISTERED;

public:
    class Tournament;
    class Join;
    using Callback = std::function<void()>;
    using TournamentRef = std::shared_ptr<Tournament>;
    using Tournaments = std::vector<TournamentRef>;

    // Fetches the lists while the game starts. Calls back whatever the answer is.
    static void BootStrap(const Callback &callback);

    // Asks the server and makes the tournaments anew. All who ask during a sync share the next one.
    void syncTournaments(Callback callback);
    // The same from the lists that are kept, without a command.
    void processServerData(const Callback &callback);

    // In the order in which they became known; null or empty when there is none.
    TournamentRef findCurrentTournamentWithId(int id) const;
    TournamentRef findCurrentTournamentByType(int type) const;
    Tournaments findCurrentTournamentsByType(int type) const;
    Tournaments getJoinedTournaments() const;

protected:
    void onCreation() override;

private:
    struct StateIdle;
    struct StateProcessing;

    static void keepJoin(const engine::Value &join);

    std::vector<Callback> _syncCallback; // of those who wait for the next sync; some may be null
    Tournaments _tournaments;
};

// One tournament. All times are seconds of the server's clock.
class TournamentSync::Tournament : public std::enable_shared_from_this<Tournament> {
public:
    using Answer = std::function<void(const std::shared_ptr<ServerRequest> &)>;

    explicit Tournament(const engine::ValueMap &dictionary);

    int id() const { return number("id"); }
    const std::shared_ptr<TypeRow> &type() const { return _type; } // its row of "tournaments"
    int typeId() const;                                            // 0 without that row
    int createdTime() const { return number("created_time"); }
    int startedTime() const { return number("started_time"); }
    int endedTime() const { return number("ended_time"); }
    int paidTime() const { return number("paid_time"); }
    bool isRunning() const { return startedTime() > 0 && endedTime() == 0; }
    const engine::ValueMap &dictionary() const { return _dictionary; }
    const engine::Value &leaders() const { return _leaders; } // of the last `tournamentInfo` that succeeded

    // Drops the entry of a club that the player has left.
    bool hasJoin();
    const std::shared_ptr<Join> &join() const { return _join; }
    void setJoin(std::shared_ptr<Join> join) { _join = std::move(join); }

    // An answer, also a refusal, is used again for "tournament_cache_time" seconds. A caller takes the place of one who
    // still waits.
    void tournamentInfo(Answer callback, bool getFriends, bool getGlobalLeaders);
    // Calls back only when the player has joined.
    void joinTournament(Answer callback);

private:
    int number(std::string_view key) const;
    void gotInfo(const std::shared_ptr<ServerRequest> &request);
    void gotJoin(const std::shared_ptr<ServerRequest> &request);

    engine::ValueMap _dictionary;
    std::shared_ptr<Join> _join;
    std::shared_ptr<TypeRow> _type;
    engine::Value _leaders;
    Answer _infoCallback;
    Answer _joinCallback;
    int _cacheTime;
    int _cacheLastTime = 0;
    std::shared_ptr<ServerRequest> _cachedInfo;
};

// The entry of the player, or of the player's club, in a tournament.
class TournamentSync::Join {
public:
    Join(int tournamentType, const engine::ValueMap &dictionary);

    float score() const;
    const engine::Value &objectData() const { return _objectData; } // a map or none
    std::string joinObjectId() const;                               // the player's id, or the club's
    int tournamentId() const;
    int league() const;
    std::shared_ptr<TypeRow> leagueType() const; // its row of "tournament_leagues", or null
    int room() const;

private:
    engine::ValueMap _dictionary;
    engine::Value _objectData;
    int _tournamentType;
};
