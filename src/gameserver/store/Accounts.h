#pragma once

#include "engine/value/ValueMap.h"

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <utility>

namespace gameserver {

class Database;
class Tables;

// Who is who: the accounts by which players sign in, and the keys that they get for it.
class Accounts {
public:
    // Inside a game there is one player, whoever signs in. Only there accounts of other services count: nobody here can
    // ask those whether the player's proof is real.
    Accounts(Database &database, const Tables &tables, bool isInsideGame);

    // Finds the player by the accounts that the client found, or makes a new one. The answer tells the player's id, the
    // key for all commands and which accounts belong to the player. It is empty without an account, when a
    // device doesn't bring the proof with which it came first, and when too many new players have come from that
    // address in this hour. A request from the server's own process has no address, and no such limit.
    engine::ValueMap signIn(const engine::ValueMap &credentials, std::string_view address);

    // Whether somebody who isn't signed in may do that once more from that address in this hour.
    bool admitsStranger(const std::string &deed, std::string_view address, int mostInHour);

    // 0 when nobody has that key.
    std::int64_t player(std::string_view key);

    // Who lost rows with a damaged file gets those of a new player in their place. Only once: older players don't have
    // all that is given today.
    void replaceLostRows();

    // The one player inside a game; made if there is none yet.
    std::int64_t ownPlayer() { return newestPlayer() ? newestPlayer() : makePlayer(); }

    void trustOtherServices() { _trustsOtherServices = true; }

    // A random text that nobody can guess.
    static std::string makeSecret();

private:
    struct Account;

    std::int64_t owner(const Account &account) const;
    bool isProven(const Account &account) const;
    std::string makeKey(std::int64_t player);
    std::int64_t newestPlayer() const; // 0 before the first
    std::int64_t makePlayer();
    void giveFirstRows(std::int64_t player); // those that are missing

    Database &_database;
    const Tables &_tables;
    bool _isInsideGame;
    bool _trustsOtherServices = _isInsideGame;
    std::map<std::string, std::int64_t> _ownKeys; // inside a game: the players of this run, by their keys' digests
    std::int64_t _hour = 0;
    std::map<std::pair<std::string, std::string>, int> _deedsOfStrangers; // in that hour, by deed and address
};

} // namespace gameserver
