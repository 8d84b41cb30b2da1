#pragma once

#include "contract/Friends.h"

#include <cstdint>
#include <string_view>
#include <vector>

namespace gameserver {

class Command;
class Row;
class Rows;

// How two players stand to each other. Each has a row "friends" for the other, and the two always change together.
namespace friends {

using Relation = Friendship; // as one of the two sees it

// The player whom that parameter names. Refuses for one who doesn't exist, and for the sender.
std::int64_t otherPlayer(const Command &command, std::string_view parameter);

Relation relation(const Command &command, std::int64_t of, std::int64_t to);
// These are about the player who sent the command.
Relation relation(const Command &command, std::int64_t other);
bool isBlockedEitherWay(const Command &command, std::int64_t other);
// A neighbour who is asked says yes a little later. Refuses to ask a player whom very many have asked or blocked.
void relate(const Command &command, std::int64_t other, Relation mine, Relation theirs);

// The answer carries that player's name, picture and last visit, if there is such a player.
void show(const Command &command, std::int64_t player);

// The command has changed that row of another player, whose game gets it with its next answer.
void deliver(const Command &command, const Row &theirs);

// When the game opens its lobby: a neighbour may ask the player now, who sees the request there.
void meetInLobby(const Command &command);

// Before each request: the requests and answers of neighbours that are due, and the rows that others have changed.
void settle(const Command &command);

// The peer message that a neighbour's game would send, if there were one. The player's game then asks for the rows.
struct News {
    std::int64_t neighbour = 0;
    const char *cmd = "";
};
// Of what has become due after one moment and up to another.
std::vector<News> newsBetween(Rows &rows, std::int64_t player, std::int64_t after, std::int64_t until);
// When there may be more; the end of time if nothing is planned.
std::int64_t nextNewsAfter(Rows &rows, std::int64_t player, std::int64_t moment);

} // namespace friends
} // namespace gameserver
