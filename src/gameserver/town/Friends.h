#pragma once

#include <cstdint>

namespace gameserver {

class Command;
class Row;

// How two players stand to each other. Each has a row "friends" for the other, and the two always change together.
namespace friends {

// As one of the two sees it: `Pending` has asked, `Asked` was asked, `Blocked` has blocked, `Blockee` was blocked.
enum class Relation { None, Friend, Pending, Asked, Blocked, Blockee };

// The player whom that parameter names. Refuses for one who doesn't exist, and for the sender.
std::int64_t otherPlayer(const Command &command, const char *parameter = "userId");

Relation relation(const Command &command, std::int64_t of, std::int64_t to);
// These are about the player who sent the command.
Relation relation(const Command &command, std::int64_t other);
bool isBlockedEitherWay(const Command &command, std::int64_t other);
// A neighbour who is asked says yes a little later.
void relate(const Command &command, std::int64_t other, Relation mine, Relation theirs);

// The command has changed that row of another player, whose game gets it with its next answer.
void deliver(const Command &command, const Row &theirs);

// Before each request: the answers of neighbours that are due, and the rows that others have changed.
void settle(const Command &command);

} // namespace friends
} // namespace gameserver
