#pragma once

#include "engine/value/ValueMap.h"

#include <cstdint>

namespace gameserver {

class Command;
struct Run;

// The daily solo tournament, and what games do to it. While none runs, points count for the all-time total alone.
namespace tournament {

// Into the answer before a game: the next tier, and the points that it still takes.
void tellGoal(Command &command);
// Counts the points of a game, twice for one who has joined a double-points event, and puts the tiers before and after
// into the answer. Returns what was counted.
std::int64_t countGame(Command &command, std::int64_t points);
// Points from anywhere else.
void addPoints(const Command &command, std::int64_t points);
// Every win is a daily level. `settleDailyLevels` comes before each command, after the ended runs are paid, and turns
// to the tournament that is on: a new one takes over the way to the next gift. One that a wrong clock had left goes on
// where it was.
void settleDailyLevels(const Command &command);
void climbDailyLevel(const Command &command);
// What the next group of daily levels pays, once in each tournament. None while its last level isn't won.
engine::Value takeLevelGift(const Command &command, const Run &run);
void sendUnclaimedLevelGifts(const Command &command, const Run &run);

// The tier, rank and points of any player, as the player's card shows them.
engine::ValueMap standingOf(const Command &command, std::int64_t player);

// Whoever has scored gets a letter with the result and the prize of the tier.
void sendResult(const Command &command, const Run &run);

} // namespace tournament
} // namespace gameserver
