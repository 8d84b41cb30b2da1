#pragma once

#include "engine/net/HttpMessage.h"
#include "tools/stage/town/Books.h"
#include "tools/stage/town/Intercom.h"

#include <map>
#include <memory>

class Driver;
namespace engine {
class LocalSocket;
}

namespace stage {

class Stage;
struct Payments;

// A device's line to the `Town` that started its process: the script's lines come in, and the game's requests, its chat
// and the passing of its time go out.
class TownLine : public Books {
public:
    // The only argument of such a process. The line is its standard input.
    static constexpr const char *option = "--in-town";

    TownLine();
    // Performs on that stage what the town says, until it hangs up.
    void serve(Stage &stage);

    double utc(); // by the town's clock
    // From now on that host is the town's server, and time passes in step with the other devices.
    void attach(Driver &driver, std::string_view host);
    void detach(); // the game has ended

    std::string cell(const std::string &rowSet, const std::string &key, const std::string &column) override;
    void setAmount(const std::string &rowSet, const std::string &key, int amount) override;
    engine::ValueMap rows(std::string_view object) override;
    engine::ValueList keyColumns(std::string_view rowSet) override;
    void checkLedger(const Payments &payments); // throws a Failure when it finds anything

    // What `attach` sent as a question.
    static engine::HttpMessage requestIn(const Intercom::Message &question);

private:
    Intercom::Message answer(const Intercom::Message &question);
    void keepUp(const std::string &manner, double seconds);
    void connect(const std::shared_ptr<engine::LocalSocket> &socket);

    Intercom _line;
    Stage *_stage = nullptr;
    Driver *_driver = nullptr; // null while no game runs
    bool _isKeepingUp = false; // with another device
    int _connections = 0;
    std::map<std::string, std::shared_ptr<engine::LocalSocket>> _sockets;
};

} // namespace stage
