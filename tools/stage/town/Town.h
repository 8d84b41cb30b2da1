#pragma once

#include "engine/base/Time.h"
#include "tools/stage/Words.h"

#include <memory>
#include <string>
#include <vector>

namespace gameserver {
class GameServer;
}

namespace stage {

// Several games on one game server, in game time. A game fills a process, so each device is a process of its own: the
// program `stage` with a `TownLine`. This one holds the server and the clock. The device in hand performs the script's
// lines, and all others make each frame with it.
class Town {
public:
    // These options hold over those of each device.
    explicit Town(std::string options);
    ~Town();

    // Takes that device in hand. A new one starts its game, with the options that follow.
    void pickUp(const std::string &name, Words &options);
    // Throws a Failure like a line of a single game.
    void perform(std::string_view line);
    // What the device in hand shows.
    std::string screen();
    // Ends all games, and throws if one of them still has a complaint.
    void end();

private:
    class Device;

    void open(double utc);
    void passTime(const Device &leader, const std::string &manner, double seconds);

    std::string _fixedOptions;
    engine::SteppedClock _clock;
    std::shared_ptr<gameserver::GameServer> _server; // null until the first device
    std::vector<std::unique_ptr<Device>> _devices;
    Device *_inHand = nullptr;
};

} // namespace stage
