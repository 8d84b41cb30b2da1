/*
 * Joins a client to a server inside the same process, without a real socket. connect() makes the
 * server end, lets the greeter set its handlers a frame later, and returns the Line through which
 * the client sends. Either side may close; the first to do so clears _isOpen, and whatever comes
 * later is dropped.
 */
#include "engine/net/LocalSocket.h"

#include "engine/base/Log.h"
#include "engine/net/SocketLine.h"
#include "engine/net/SocketReports.h"
#include "engine/object/Waiting.h"

namespace engine {

// Both ends live on the main thread; every message takes a frame each way, as over a quick network.
class LocalSocket::Line final : public SocketLine {
public:
    explicit Line(std::shared_ptr<LocalSocket> server) : _server(std::move(server)) {}

    void send(std::string bytes) override {
        if (_server->_isOpen)
            nextFrame([server = _server, bytes = std::move(bytes)] {
                // Asked again, because the socket may have closed during the frame in between.
                if (server->_isOpen && server->onMessage)
                    guarded([&] { server->onMessage(bytes); });
            });
    }

    void close() override {
        nextFrame([server = _server] {
            if (!std::exchange(server->_isOpen, false))
                return;
            // Called through a copy, so the handler may replace or clear onClose while it runs.
            if (const auto onClose = server->onClose)
                guarded(onClose);
            server->_reports->closed();
            server->forgetServer();
        });
    }

private:
    std::shared_ptr<LocalSocket> _server;
};

std::shared_ptr<SocketLine> LocalSocket::connect(Network::Greeter greeter, std::shared_ptr<SocketReports> reports) {
    const std::shared_ptr<LocalSocket> server(new LocalSocket(std::move(reports)));
    nextFrame([server, greeter = std::move(greeter)] {
        // Open before the greeter runs, or send() would drop what it sends as a welcome.
        server->_isOpen = true;
        server->_reports->opened();
        guarded([&] { greeter(server); });
    });
    return std::make_shared<Line>(server);
}

void LocalSocket::send(std::string text) {
    if (_isOpen)
        _reports->received(std::move(text));
}

void LocalSocket::close() {
    if (!std::exchange(_isOpen, false))
        return;
    _reports->closed();
    // Not at once: the server may be closing from inside one of its handlers.
    nextFrame([server = shared_from_this()] { server->forgetServer(); });
}

void LocalSocket::forgetServer() {
    // A handler may hold a shared pointer to its own socket; clearing both breaks that circle,
    // which would otherwise keep the socket alive.
    onMessage = nullptr;
    onClose = nullptr;
}

} // namespace engine
