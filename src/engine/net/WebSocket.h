#pragma once

#include "engine/base/Event.h"
#include "engine/net/WebAddress.h"

#include <memory>
#include <stdexcept>
#include <string>

namespace engine {

class SocketLine;
class SocketReports;

// One connection to a chat server: bytes go out, texts come in. Everything happens on a thread of its own; the events
// are raised on the main thread, one frame later. Whoever made it owns it; its end closes the connection unheard.
class WebSocket {
public:
    // Throws std::invalid_argument unless the address begins with ws:// or wss://.
    explicit WebSocket(const std::string &address);
    ~WebSocket();
    WebSocket(const WebSocket &) = delete;
    WebSocket &operator=(const WebSocket &) = delete;

    // Returns at once, and works once. A failure is reported as an error and a close.
    void connect();
    // Lost when the connection isn't open.
    void send(std::string bytes);
    // What was sent before still goes out. The close is reported when the server has agreed.
    void close();

    Event<> onOpen;
    Event<std::string> onMessage;
    Event<std::string> onError;
    Event<> onClose; // once, the last event of all

private:
    WebAddress _address;
    std::shared_ptr<SocketReports> _reports;
    std::shared_ptr<SocketLine> _line; // none before connect
};

} // namespace engine
