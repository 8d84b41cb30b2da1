#pragma once

#include "gameserver/town/Schedule.h"

namespace gameserver {

class Command;

// Reward tracks: the rows of "reward_milestones", with their ladders in "reward_milestone_targets". The track of a type
// of event begins anew with each run, and games fill the first row that its "progress_ml" counts.
namespace tracks {

// For a run of any type; without a track they do nothing. The end sends what was reached and not claimed by letter.
void begin(const Command &command, const Run &run);
void end(const Command &command, const Run &run);

// Adds the track's "win_items" or "loss_items" in every run that has one.
void countGame(const Command &command, bool isWin);

// Pays every unclaimed target up to the one that is asked for, so that none is lost by claiming a higher one first.
void claim(Command &command);

} // namespace tracks

} // namespace gameserver
