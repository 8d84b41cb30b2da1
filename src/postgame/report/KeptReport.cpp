#include "postgame/report/KeptReport.h"

#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "data/rows/DeviceFile.h"
#include "engine/value/Convert.h"

using namespace engine;

static std::string file() {
    return "unreported/" + Game::Me()->id() + DeviceFile::serverMark() + ".json";
}

bool KeptReport::keep(const std::string &command, const ServerData &result) {
    ValueMap form;
    for (const auto &[key, value] : result)
        form.set(key, value);
    return DeviceFile::write(file(), {{"command", command}, {"form", form}});
}

// Another window may have kept the result of its own game there since. Removing the file would wait for the disk.
void KeptReport::forget(const std::string &game) {
    if (convert::toText(DeviceFile::read(file())["form"]["started"]) == game)
        DeviceFile::write(file(), {});
}

void KeptReport::send(std::function<void()> end) {
    const ValueMap kept = DeviceFile::read(file());
    if (kept.empty())
        return end();
    ServerData form;
    for (const auto [key, value] : kept["form"].map())
        form.emplace_back(key, convert::toText(value));
    ServerRequest::Send(
        convert::toText(kept["command"]),
        [game = convert::toText(kept["form"]["started"]), end = std::move(end)](const auto &) {
            forget(game);
            end();
        },
        std::move(form));
}
