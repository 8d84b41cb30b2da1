#pragma once

#include "engine/base/Event.h"
#include "engine/net/WebSocket.h"
#include "engine/value/ValueMap.h"

#include <memory>
#include <string>
#include <string_view>

// The line to the chat server: frames of a type and named values, one JSON object each. It can be connected again and
// again. Owned by SocketManager.
class WebSocketWrapper {
public:
    // Throws std::invalid_argument unless it is the address of a web socket.
    explicit WebSocketWrapper(std::string url);

    void connect(); // nobody hears the end of an older connection
    void close();
    bool isOpen() const { return _isOpen; }
    // Lost while the line isn't open.
    void send(std::string_view cmd, engine::ValueMap msg);
    void SendString(const std::string &text);

    engine::Event<> onOpen;
    engine::Event<std::string, engine::ValueMap> onMessage;
    engine::Event<std::string> onError;
    engine::Event<> onClose;

private:
    void receive(const std::string &text);

    std::string mUrl;
    std::unique_ptr<engine::WebSocket> ws;
    bool _isOpen = false;
};
