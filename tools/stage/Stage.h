#pragma once

#include "engine/value/Random.h"
#include "tools/stage/DeviceFolder.h"
#include "tools/stage/KnownNames.h"
#include "tools/stage/Run.h"
#include "tools/stage/checks/Complaints.h"
#include "tools/stage/checks/Toll.h"
#include "tools/stage/town/Town.h"

#include <iosfwd>

namespace stage {

// Performs the lines of a script on a headless game, which starts when the first line needs it. What each line does
// stands in Lines.cpp; README.md tells it to those who write scripts.
class Stage {
public:
    // These options hold over those that a script names. With a line to a town, this is one of its devices.
    explicit Stage(std::string options = {}, TownLine *townLine = nullptr);

    // Throws at a line that fails.
    void perform(std::string_view line);
    // Performs all lines and ends the game. At the first that fails it prints why, and says false.
    bool perform(std::istream &script, const std::string &name);
    // Ends the game, or all games of the town. Throws if a complaint is left.
    void end();
    std::string screen(); // what is shown; empty while no game runs

    // --- For the lines ---
    Run &run();
    Driver &driver() { return run().driver(); }
    bool proofreads() const { return _options.proofreads; }
    engine::Random &chance() { return _chance; } // the stage's own, by the seed; the game's draws stay as they are
    Complaints &complaints() { return _complaints; }
    const KnownNames &knownNames() const { return _knownNames; } // as each line left the scene

    // Ends a single game; from now on the lines go to the town's device in hand, until `beginAnew`.
    Town &town();
    // Ends the game; the next one starts on a new device, with these options.
    void beginAnew(Words &options);
    // Ends the game; the next one starts on the same device, after so many seconds. One that is killed gets no time to
    // put things in order.
    void restart(bool isKilled, double pause = 0);
    void setConnection(Connection connection);

private:
    void endRun(bool isKilled);

    std::string _fixedOptions;
    Options _options; // of the next start
    Complaints _complaints;
    KnownNames _knownNames;
    Toll _toll;
    engine::Random _chance;
    std::optional<DeviceFolder> _folder;
    TownLine *_townLine;
    std::optional<Run> _run;
    std::optional<Town> _town;
};

} // namespace stage
