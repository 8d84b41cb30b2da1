#pragma once

#include <memory>
#include <string>

namespace engine {

class SocketReports;
struct WebAddress;

// What carries a web socket's messages. Called from the main thread, and never waits.
class SocketLine {
public:
    virtual ~SocketLine() = default;
    virtual void send(std::string bytes) = 0;
    virtual void close() = 0;

    // Over the network, on the thread of all web sockets.
    static std::shared_ptr<SocketLine> connect(const WebAddress &address, std::shared_ptr<SocketReports> reports);
};

} // namespace engine
