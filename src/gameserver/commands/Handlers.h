#pragma once

#include <map>
#include <string>
#include <string_view>

namespace gameserver {

class Command;

using Handler = void (*)(Command &);
using Handlers = std::map<std::string_view, Handler>;

// The commands that do something, by their names, one source each in the folder "commands".
const Handlers &sessionCommands();  // signing in, start-up, the player's own settings
const Handlers &tutorialCommands(); // their starts, and the marks of what was seen
const Handlers &gameCommands();     // a game from its start to its pay
const Handlers &progressCommands(); // experience, levels, prizes and what else waits in the lobby
const Handlers &rewardCommands();   // missions, achievements, and gifts for coming back
const Handlers &bonusCommands();    // bonus codes, and the bonus for allowing notifications
const Handlers &eventCommands();    // the calendar, joining, scores and leaderboards
const Handlers &shopCommands();     // buying, with the game's money and with advertisements
const Handlers &purchaseCommands(); // buying with real money, and sales
const Handlers &profileCommands();  // what players see of one another
const Handlers &letterCommands();   // the inbox
const Handlers &friendCommands();   // asking, blocking and giving

const Handlers &clubCommands();        // founding, finding, joining and running a club
const Handlers &collectionCommands();  // puzzles, their book, and the other collections of events
const Handlers &appointmentCommands(); // timed jobs and content alarms
const Handlers &referralCommands();    // players who brought others, and their prizes
const Handlers &networkGiftCommands(); // gifts that travel through the social network
const Handlers &clubEventCommands();   // the weekly club event
const Handlers &editorCommands();      // the staff's level editor

// None for a command that nobody knows. What is known but has no handler is answered with a plain yes.
Handler findHandler(const std::string &command);

// Whether a late copy of the command could do no harm, so that its answer needn't be kept.
bool onlyReads(std::string_view command);

// Whether the player loses nothing if the next start doesn't know of the command: it is done even on a full disk.
bool mayBeForgotten(std::string_view command);

} // namespace gameserver
