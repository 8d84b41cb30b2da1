#pragma once

#include "server/requests/ServerRequest.h"

#include <functional>
#include <string>

// The result of the player's last game, on this device until its own game server has answered the report.
namespace KeptReport {

// In place of the one before; false when the disk doesn't take it. `result` names the game, as `GameResult` does.
bool keep(const std::string &command, const ServerData &result);
// That game is reported.
void forget(const std::string &game);

// At the start: reports what was kept when the game was killed. The server pays each game once, and refuses the report
// of one that it has closed. `end` is called once, when there is nothing left to report.
void send(std::function<void()> end);

} // namespace KeptReport
