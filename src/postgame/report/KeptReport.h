#pragma once

#include "server/requests/ServerRequest.h"

#include <functional>
#include <string>

// The result of the player's last game, on this device until its own game server has answered the report. All windows
// of the game on this device share it.
namespace KeptReport {

// In place of that of an earlier game. It stays noted until the disk has it or the game is reported. `result` names the
// game, as `GameResult` does.
void keep(const std::string &command, const ServerData &result);
// That game is reported.
void forget(const std::string &game);

// At the start and before a new game: reports what a window has kept that was killed, or that still shows how its game
// ended. The server pays each game once, and refuses the report of one that it has closed. `end` is called once, when
// there is nothing left to report. What is sent meanwhile comes after the report.
void send(std::function<void()> end);

} // namespace KeptReport
