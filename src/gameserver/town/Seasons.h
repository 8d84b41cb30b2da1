#pragma once

#include "engine/value/Value.h"

namespace gameserver {

class Command;
struct Run;

// The two seasonal events: the advent calendar and the rescue. Both have three stages. What a player has collected in
// the present one is counted in event tokens, so their runs must never overlap; all else stands in the personal columns
// "advent_<group>_…", where the group is the run's subtype.
namespace seasons {

// Forgets what an earlier run has left.
void beginAnew(const Command &command, const Run &run);
// Both send what was earned and not claimed by letter.
void endAdvent(const Command &command, const Run &run);
void endRescue(const Command &command, const Run &run);

// Gives a player who has started the calendar today's item, once. None comes while those of an earlier stage wait.
// Marks the calendar as finished once there is nothing more to get.
void creditAdventItem(const Command &command);
// Whether it is the one mission of the running rescue that the player is at.
bool isNextMission(const Command &command, const engine::Value &mission);

// The commands; each names its event by "groupId".
void start(Command &command);
void payStage(Command &command);
void finish(Command &command);

} // namespace seasons

} // namespace gameserver
