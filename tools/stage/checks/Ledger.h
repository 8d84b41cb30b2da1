#pragma once

#include "engine/net/Network.h"
#include "tools/stage/checks/LastCommand.h"

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace stage {

class OwnServer;

// What a store has taken from the player of a device.
struct Payments {
    std::optional<int> taken; // none on a device without a store
    int undelivered = 0;

    static Payments ofThisDevice();
};

// What each command has done to the player's rows, in a file that outlives the process. After a game was killed, the
// next start on the same device tells by it whether anything is lost, half done or paid twice.
class Ledger {
public:
    static constexpr const char *none = "there is no ledger; begin with --ledger on";

    // Goes on with the file in that folder, or begins it. Throws a Failure when the last process has left anything but
    // whole commands.
    Ledger(const std::string &folder, engine::Network::Handler handler, OwnServer &server);
    ~Ledger();
    Ledger(const Ledger &) = delete;

    // All requests to the server pass through here.
    engine::HttpAnswer pass(const engine::HttpMessage &request);
    // The game was killed, and the server never got this.
    void lose(const engine::HttpMessage &request);
    // Whatever has changed the rows without a command, such as a line of a script, was right.
    void accept();
    // Tries the claims of this hour again, and looks for payments without their goods and for a card game whose result
    // was lost with the last process. Throws a Failure when it finds anything.
    void check(const Payments &payments);
    // The system kills this process when it sends that command, or up to a second later.
    void killAt(const LastCommand &command) { _last = command; }

private:
    using Rows = std::map<std::string, std::string>; // as JSON, by place

    void read();
    void write(const std::string &lines) const;
    void finishLastCommand();
    void settle() const;

    std::string _folder;
    OwnServer &_server;
    engine::Network::Handler _handler;
    int _file = -1;
    Rows _rows; // as the last entry leaves them
    std::vector<engine::HttpMessage> _claims;
    std::optional<engine::HttpMessage> _unfinished; // in which the last process ended
    bool _isResultOwed = false;                     // the last process died while it sent a game's result
    LastCommand _last;
};

} // namespace stage
