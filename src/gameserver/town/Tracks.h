#pragma once

namespace gameserver {

class Command;

// Reward tracks: the rows of "reward_milestones", with their ladders in "reward_milestone_targets". The track of a type
// of event begins anew with each run, and games fill the first row that its "progress_ml" counts.
namespace tracks {

// Sends by letter what was reached and not claimed in runs that aren't on any more, and sets the rows for those that
// are. A run can be on a second time, after a wrong clock was put right: it then goes on where it was left.
void settle(const Command &command);

// Adds the track's "win_items" or "loss_items" in every run that has one.
void countGame(const Command &command, bool isWin);

// Pays every unclaimed target up to the one that is asked for, so that none is lost by claiming a higher one first.
void claim(Command &command);

} // namespace tracks

} // namespace gameserver
