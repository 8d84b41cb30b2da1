#pragma once

#include "engine/value/ValueMap.h"

#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace gameserver {

class Database;
class Tables;

// Where players talk: one room for all, and one for each club. It also carries short messages from player to player.
class Chat {
public:
    // How much there was in the present period, of messages or of bytes.
    struct Pace {
        double since = 0;
        std::size_t sum = 0;

        // Adds that much, if the period has room for it.
        bool allows(std::size_t more, std::size_t most);
    };

    // One connection, held by whatever carries it; its end is the guest's farewell.
    struct Guest {
        std::function<void(const std::string &)> send;
        std::function<void()> close;

        std::int64_t player = 0; // 0 until the guest has shown the player's key
        std::string name;
        bool isDeveloper = false;
        std::string language;
        std::int64_t club = 0;
        std::map<std::int64_t, std::string> rooms; // their names, by type
        std::int64_t heardUntil = 0;               // the neighbours' small talk
        std::int64_t quietUntil = 0;               // no neighbour has a word for the guest before then
        std::int64_t changesSeen = 0;              // of the database, when that was worked out
        Pace pace;                                 // until the player is known
    };

    Chat(Database &database, const Tables &tables) : _database(database), _tables(tables) {}

    std::shared_ptr<Guest> enter(std::function<void(const std::string &)> send, std::function<void()> close);
    // A message from that guest. One who says too much is sent away.
    void hear(Guest &guest, std::string_view message);
    // That player's game has fetched the tables as they are now. When it comes back to a server whose tables have
    // changed since, it is told to fetch them again, unless it is too old to show them.
    void noteTables(std::int64_t player);
    // The game that the player has just started can show tables of that version.
    void noteVersion(std::int64_t player, std::int64_t version);
    // Call it every second or so: the guests follow their players into and out of clubs, and the neighbours talk.
    void passTime();

    // What a player says to the club.
    std::function<void(std::int64_t player, const std::string &line)> onClubLine = [](std::int64_t,
                                                                                      const std::string &) {};

private:
    void admit(Guest &guest, const engine::ValueMap &message);
    void tellOfNewTables(const Guest &guest) const;
    void join(Guest &guest, std::int64_t type);
    void depart(Guest &guest, std::int64_t type);
    void catchUp(Guest &guest, std::int64_t now);
    void followClub(Guest &guest);
    void speak(Guest &guest, const engine::ValueMap &message);
    void carry(Guest &guest, const engine::ValueMap &message);

    std::string roomName(const Guest &guest, std::int64_t type) const; // empty when there is none for this player
    std::vector<engine::Value> smallTalk(const Guest &guest, std::int64_t type, std::int64_t after,
                                         std::int64_t until) const;
    bool isBlocked(std::int64_t sender, std::int64_t recipient) const;
    void tell(const Guest &guest, std::string_view kind, engine::ValueMap message) const;
    std::vector<std::shared_ptr<Guest>> guests() const; // the connected ones

    Database &_database;
    const Tables &_tables;
    std::vector<std::weak_ptr<Guest>> _guests;
    std::map<std::int64_t, Pace> _paces;                     // by player, over all connections
    std::map<std::int64_t, Pace> _townPaces;                 // the same of lines for the town's room
    std::map<std::int64_t, Pace> _peerPaces;                 // and of the bytes that reached other players
    std::map<std::string, std::deque<engine::Value>> _lines; // the newest of each room
};

} // namespace gameserver
