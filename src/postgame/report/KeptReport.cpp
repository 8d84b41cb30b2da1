#include "postgame/report/KeptReport.h"

#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "data/rows/DeviceFile.h"
#include "engine/value/Convert.h"

using namespace engine;

static std::string file() {
    return "unreported/" + Game::Me()->id() + DeviceFile::serverMark() + ".json";
}

void KeptReport::keep(const std::string &command, const ServerData &result, const std::string &game) {
    ValueMap form;
    for (const auto &[key, value] : result)
        form.set(key, value);
    form.set("started", game);
    DeviceFile::write(file(), {{"command", command}, {"form", form}});
}

// Removing the file would wait for the disk.
void KeptReport::forget() {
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
        [end = std::move(end)](const auto &) {
            forget();
            end();
        },
        std::move(form));
}
