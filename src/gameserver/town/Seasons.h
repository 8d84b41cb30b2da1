#pragma once

#include "engine/value/Value.h"

namespace gameserver {

class Command;

// The two seasonal events: the advent calendar and the rescue. Both have three stages. What a player has collected in
// the present one is counted in event tokens, so their runs must never overlap; all else stands in the personal columns
// "advent_<group>_…", where the group is the run's subtype.
namespace seasons {

// Before each command: makes the player's rows those of the run that is on, and credits the calendar's item of the day.
// A run that is left sends what was earned and not claimed by letter, and a new one begins with nothing. When a wrong
// clock is put right, the player goes on in the run that was left, so nothing can be earned twice.
void settle(const Command &command);

// Whether it is the one mission of the running rescue that the player is at.
bool isNextMission(const Command &command, const engine::Value &mission);

// The commands; each names its event by "groupId".
void start(Command &command);
void payStage(Command &command);
void finish(Command &command);

} // namespace seasons

} // namespace gameserver
