#pragma once

#include "engine/base/Time.h"
#include "engine/net/HttpMessage.h"
#include "engine/net/Signature.h"
#include "gameserver/protocol/Chat.h"
#include "gameserver/rules/Tables.h"
#include "gameserver/store/Accounts.h"
#include "gameserver/store/Answers.h"
#include "gameserver/store/Database.h"
#include "gameserver/store/EditedLevels.h"
#include "gameserver/town/Calendar.h"

#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace gameserver {

class Command;
class Rows;

// The game server for local play: signs players in, hands out the game tables and does what the game's commands ask.
// A game can hold one inside its own process (`serve`); the program "gameserver" holds one for several players.
// For one thread only.
class GameServer {
public:
    struct Setup {
        std::string assets;          // the folder with the game tables
        std::string players;         // their file, with the edited levels beside it; empty keeps both in memory
        engine::Signature signature; // as the clients have it
        std::string chat;            // the address of the chat, as clients reach it
        bool isInsideGame = false;   // see Accounts and Database; and mistakes of the game are logged
    };

    // The header in which the Listener tells where a request came from. No client can send one of such a name.
    static constexpr std::string_view addressHeader = ":address";

    // Throws std::runtime_error when the tables or the players' file can't be read.
    explicit GameServer(const Setup &setup);
    ~GameServer();

    // From now on requests and web sockets to that host need no network. The chat is there too.
    static std::shared_ptr<GameServer> serve(std::string_view host, Setup setup);

    // What was answered is kept, whatever happens to the process.
    engine::HttpAnswer answer(const engine::HttpMessage &request);
    // Those that come at the same moment are written to the disk together.
    std::vector<engine::HttpAnswer> answer(std::span<const engine::HttpMessage> requests);

    // At the end of the process: nothing is answered any more, and all that was stands in the players' file itself.
    void close();

    // Whether a signed-in player sent it.
    bool isFromPlayer(const engine::HttpMessage &request);

    // Lets a player use the level editor and the other tools of the staff, or no longer. Throws std::runtime_error when
    // there is no such player.
    void setStaff(std::int64_t player, bool isStaff);

    // For the stage: reads or changes rows of the one player inside a game, who is made if there is none yet.
    void withOwnPlayer(const std::function<void(Rows &rows, std::int64_t player)> &work);
    void withPlayer(std::int64_t player, const std::function<void(Rows &rows, std::int64_t player)> &work);
    // For the stage: players may sign in by the social network alone, although nobody here can check their proof.
    void trustOtherServices() { _accounts.trustOtherServices(); }

    const Tables &tables() const { return _tables; }
    const Calendar &calendar() const { return _calendar; }
    Chat &chat() { return _chat; }
    EditedLevels &editedLevels() { return _editedLevels; }

private:
    engine::HttpAnswer file(std::string_view path);
    std::string serve(const engine::HttpMessage &request);
    engine::ValueMap signIn(const engine::HttpMessage &request);
    std::string command(const engine::HttpMessage &request);
    engine::ValueMap completed(engine::ValueMap answer, const engine::HttpMessage &request, std::int64_t player);
    engine::ValueMap runBatch(std::string_view batch, Rows &rows, std::int64_t player);
    engine::ValueMap runMember(const engine::Value &member, Rows &rows, std::int64_t player);
    engine::ValueMap run(Command &command);
    void noteMistakeOfGame(const std::string &mistake) const;

    engine::Folder _assets;
    Tables _tables;
    EditedLevels _editedLevels;
    Calendar _calendar;
    Database _database;
    Accounts _accounts;
    Answers _answers;
    Chat _chat;
    engine::Signature _signature;
    bool _isInsideGame;
    // Once others' changes have taken the place of this server's own: the players who have got all their rows since.
    std::optional<std::set<std::int64_t>> _upToDate;
    // Tells the game which of two answers is the newer one, also when the server has started anew between them.
    std::int64_t _revision = std::int64_t(engine::Time::utc() * 1000);
};

} // namespace gameserver
