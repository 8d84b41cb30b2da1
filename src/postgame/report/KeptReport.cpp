#include "postgame/report/KeptReport.h"

#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "data/rows/DeviceFile.h"
#include "engine/base/Static.h"
#include "engine/object/Repeating.h"
#include "engine/value/Convert.h"

#include <cstdlib>

using namespace engine;

namespace {

constexpr float secondsUntilNextTry = 5;

// What this window has to report.
struct State {
    std::string file;
    ValueMap report; // empty when there is none
    Folder::Writing writing;
};
Static<State> state;

std::string file() {
    return "unreported/" + Game::Me()->id() + DeviceFile::serverMark() + ".json";
}

// The server names a game by the moment of its begin; empty for no report.
std::string gameOf(const ValueMap &report) {
    return convert::toText(report["form"]["started"]);
}

// A later game of another window stays: its begin has closed this one on the server.
void write() {
    state->writing = DeviceFile::update(state->file, [](const ValueMap &there) {
        const bool isLater = convert::parseInteger(gameOf(there)) > convert::parseInteger(gameOf(state->report));
        return isLater ? std::nullopt : std::optional(state->report);
    });
}

void writeRefused() {
    if (!state->report.empty() && !state->writing)
        write();
}

// Until the game is reported.
void followDisk(const std::string &game) {
    [[maybe_unused]] static const int once = std::atexit(writeRefused);
    every(secondsUntilNextTry, nobody, [game] {
        writeRefused();
        return gameOf(state->report) == game;
    });
}

} // namespace

void KeptReport::keep(const std::string &command, const ServerData &result) {
    ValueMap form;
    for (const auto &[key, value] : result)
        form.set(key, value);
    const std::string before = gameOf(state->report);
    state->file = file();
    state->report = {{"command", command}, {"form", form}};
    write();
    if (const std::string game = gameOf(state->report); game != before)
        followDisk(game);
}

// Another window may have kept the result of its own game there since. Removing the file would wait for the disk.
void KeptReport::forget(const std::string &game) {
    if (gameOf(state->report) == game)
        state->report = {};
    DeviceFile::update(file(), [&](const ValueMap &there) {
        return gameOf(there) == game ? std::optional(ValueMap()) : std::nullopt;
    });
}

void KeptReport::send(std::function<void()> end) {
    const ValueMap kept = DeviceFile::read(file());
    const bool isUnderWay = gameOf(kept) == gameOf(state->report); // from this window
    if (kept.empty() || isUnderWay)
        return end();
    ServerData form;
    for (const auto [key, value] : kept["form"].map())
        form.emplace_back(key, convert::toText(value));
    Game::Me()->forgetTierInfo();
    ServerRequest::Send(
        convert::toText(kept["command"]),
        [game = gameOf(kept), end = std::move(end)](const auto &) {
            forget(game);
            end();
        },
        std::move(form));
}
