#pragma once

#include "tests/support/Driver.h"
#include "tools/stage/Options.h"
#include "tools/stage/checks/Ledger.h"
#include "tools/stage/town/OwnServer.h"

namespace stage {

class TownLine;

// The game from its start to its end, as one process would hold it: when this goes, all process-wide state is back at
// its first moment. There is one at a time.
class Run {
public:
    // The options name the device's folder and its time. With a line to a town, the game plays on its server.
    explicit Run(const Options &options, TownLine *town = nullptr);
    ~Run();

    // Starts the game. With a page among the options, steps until that is open.
    void start();
    // Loads the scene anew, with that template as its context.
    void open(const std::string &page);
    static bool isOpen(const std::string &page);
    void connect(Connection connection);
    void setScreen(glm::ivec2 size, Notch notch);

    Driver &driver() { return _driver; }
    OwnServer &server();                                       // throws a Failure when the game plays on another one
    Books &books();                                            // the same, unless the other one is the town's
    Ledger *ledger() { return _ledger ? &*_ledger : nullptr; } // null without the option, and in a town, which has it
    void checkLedger();                                        // throws a Failure when there is none, or a finding
    const Options &options() const { return _options; }

private:
    void prepareDevice();
    void prepareServer();
    void makeScene() const;
    void awaitPage();

    Options _options;
    Driver _driver;
    TownLine *_town;
    std::optional<OwnServer> _server;
    std::optional<Ledger> _ledger;
};

} // namespace stage
