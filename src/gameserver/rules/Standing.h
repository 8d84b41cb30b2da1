#pragma once

#include "engine/value/ValueMap.h"

#include <cstdint>

namespace gameserver {

class Command;

// The player's points among those of all players, and the tiers that they lead to.
namespace standing {

std::int64_t score(const Command &command);
std::int64_t score(const Command &command, std::int64_t player); // of anybody
void add(const Command &command, std::int64_t points);

// The tiers around a score, and the player's rank: what the client shows after a game and in the lobby.
engine::ValueMap describe(const Command &command, std::int64_t score);

} // namespace standing
} // namespace gameserver
