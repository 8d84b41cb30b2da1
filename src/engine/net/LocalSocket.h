#pragma once

#include "engine/net/Network.h"

#include <functional>
#include <memory>
#include <string>

namespace engine {

class SocketLine;
class SocketReports;

// The server's end of a web socket inside this process. The server holds it for as long as it wants to write.
class LocalSocket : public std::enable_shared_from_this<LocalSocket> {
public:
    std::function<void(const std::string &bytes)> onMessage;
    std::function<void()> onClose; // the client has gone

    void send(std::string text);
    void close();

    // The client's end of a new connection; the greeter gets the server's.
    static std::shared_ptr<SocketLine> connect(Network::Greeter greeter, std::shared_ptr<SocketReports> reports);

private:
    class Line;

    explicit LocalSocket(std::shared_ptr<SocketReports> reports) : _reports(std::move(reports)) {}
    void forgetServer();

    std::shared_ptr<SocketReports> _reports;
    bool _isOpen = false;
};

} // namespace engine
