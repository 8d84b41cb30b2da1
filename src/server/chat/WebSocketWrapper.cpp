#include "server/chat/WebSocketWrapper.h"

#include "core/reporting/Logging.h"
#include "engine/value/Convert.h"
#include "engine/value/Json.h"

#include <stdexcept>

using namespace engine;

WebSocketWrapper::WebSocketWrapper(std::string url) : _url(std::move(url)) {
    const std::string scheme = _url.substr(0, _url.find(':'));
    if (scheme != "ws" && scheme != "wss")
        throw std::invalid_argument("Unsupported protocol: " + scheme);
}

void WebSocketWrapper::connect() {
    _isOpen = false;
    _socket = std::make_unique<WebSocket>(_url);
    // The socket is ours and ends with us, and its handlers with it.
    _socket->onOpen.listen(nobody, [this] {
        _isOpen = true;
        onOpen.raise();
    });
    _socket->onMessage.listen(nobody, [this](const std::string &text) { receive(text); });
    _socket->onError.listen(nobody, [this](const std::string &message) { onError.raise(message); });
    _socket->onClose.listen(nobody, [this] {
        _isOpen = false;
        onClose.raise();
    });
    _socket->connect();
}

void WebSocketWrapper::close() {
    if (_socket)
        _socket->close();
}

void WebSocketWrapper::send(std::string_view cmd, ValueMap msg) {
    Helpers::Log("tryign to send " + std::string(cmd));
    msg.set("c", cmd);
    SendString(json::encode(msg));
}

void WebSocketWrapper::SendString(const std::string &text) {
    if (_socket)
        _socket->send(text);
}

void WebSocketWrapper::receive(const std::string &text) {
    ValueMap frame = json::decode(text).map();
    const Value type = frame["c"];
    if (!type.isText())
        return;
    frame.remove("c");
    onMessage.raise(std::string(type.text()), frame);
}
