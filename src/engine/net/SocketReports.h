#pragma once

#include <memory>
#include <mutex>
#include <string>

namespace engine {

class WebSocket;

// The way from a connection, on whatever thread it lives, to the web socket's events on the main thread.
class SocketReports : public std::enable_shared_from_this<SocketReports> {
public:
    explicit SocketReports(WebSocket &socket);

    // From any thread.
    void opened();
    void received(std::string text);
    void failed(std::string error);
    void closed();

    // The web socket is going: from now on nothing reaches the game.
    void end();

private:
    template <class Function> void pass(Function report);

    std::mutex _mutex;
    bool _isHeard = true;   // guarded by the mutex
    bool _isClosed = false; // guarded by the mutex: a connection closes once
    WebSocket *_socket;     // for the main thread
};

} // namespace engine
