#include "engine/net/SocketReports.h"

#include "engine/net/WebSocket.h"
#include "engine/object/Waiting.h"

namespace engine {

SocketReports::SocketReports(WebSocket &socket) : _socket(&socket) {
    nextFrame([] {}); // makes the queue, before two threads could do so at once
}

template <class Function> void SocketReports::pass(Function report) {
    // The lock is held while the queue takes the report, so that nothing is appended once `end` has returned.
    const std::lock_guard lock(_mutex);
    if (_isHeard && !_isClosed)
        nextFrame([self = shared_from_this(), report = std::move(report)] {
            if (self->_socket)
                report(*self->_socket);
        });
}

void SocketReports::opened() {
    pass([](WebSocket &socket) { socket.onOpen.raise(); });
}

void SocketReports::received(std::string text) {
    pass([text = std::move(text)](WebSocket &socket) { socket.onMessage.raise(text); });
}

void SocketReports::failed(std::string error) {
    pass([error = std::move(error)](WebSocket &socket) { socket.onError.raise(error); });
}

void SocketReports::closed() {
    pass([](WebSocket &socket) { socket.onClose.raise(); });
    const std::lock_guard lock(_mutex);
    _isClosed = true;
}

void SocketReports::end() {
    _socket = nullptr;
    const std::lock_guard lock(_mutex);
    _isHeard = false;
}

} // namespace engine
