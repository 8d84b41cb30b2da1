#pragma once

#include "engine/net/Network.h"

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace stage {

class OwnServer;

// What each command has done to the player's rows, in a file that outlives the process. After a game was killed, the
// next start on the same device tells by it whether anything is lost, half done or paid twice.
class Ledger {
public:
    // Goes on with the file in that folder, or begins it. From now on all requests to that host pass through here.
    // Throws a Failure when the last process has left anything but whole commands.
    Ledger(const std::string &folder, std::string_view host, OwnServer &server);
    ~Ledger();
    Ledger(const Ledger &) = delete;

    // Whatever has changed the rows without a command, such as a line of a script, was right.
    void accept();
    // Tries the claims of this hour again, and looks for payments without their goods. Throws a Failure when it
    // finds anything.
    void check();
    // The system kills this process when it sends its command of that number, or up to a second later.
    void killAt(int command) { _commandsLeft = command; }

private:
    using Rows = std::map<std::string, std::string>; // as JSON, by place

    void read();
    void write(const std::string &lines) const;
    engine::HttpAnswer pass(const engine::HttpMessage &request);
    void finishLastCommand();

    std::string _folder;
    OwnServer &_server;
    engine::Network::Handler _handler;
    int _file = -1;
    Rows _rows; // as the last entry leaves them
    std::vector<engine::HttpMessage> _claims;
    std::optional<engine::HttpMessage> _unfinished; // in which the last process ended
    int _commandsLeft = 0;
};

} // namespace stage
