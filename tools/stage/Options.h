#pragma once

#include "tools/stage/Words.h"
#include "tools/stage/checks/LastCommand.h"
#include "tools/stage/services/Ads.h"
#include "tools/stage/services/Connection.h"
#include "tools/stage/services/Consent.h"
#include "tools/stage/services/Payments.h"

#include <cstdint>
#include <optional>

namespace stage {

// The edges of the screen that something covers, in pixels.
struct Notch {
    float left = 0, right = 0, bottom = 0, top = 0;

    // From one to four numbers, in that order.
    static Notch read(Words &words);
};

// The device and the game that the stage begins with. A new option is a field here, a row in Options.cpp, and what
// `Run` does about it.
struct Options {
    std::string page; // a template in place of the first context
    glm::ivec2 size{1920, 1080};
    Notch notch;
    std::string data; // empty: a new folder that goes with the run
    std::string pictures = ".";
    std::string player;     // empty: a new one
    bool tutorials = false; // otherwise the player has seen them all
    std::optional<int> level;
    std::optional<double> time;
    std::uint64_t seed = 1;
    std::string server;   // empty: the one inside the game
    std::string platform; // empty: that of the device
    std::string link;     // of the page in which the web build runs
    std::string language = "English";
    bool proofreads = false;    // that language, not the script's course
    std::optional<double> slow; // frames that take so many milliseconds are told
    Connection connection = Connection::Good;
    Ads ads = Ads::Watched;
    engine::Checkout::Ending store = engine::Checkout::Ending::Paid;
    Consent consent = Consent::Given;
    bool ledger = false;
    LastCommand last;

    // Takes "--name value" for as long as the words go on like that.
    void read(Words &words);
    static std::string usage();
};

} // namespace stage
