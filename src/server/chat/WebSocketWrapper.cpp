/*
 * Carries typed frames over a text web socket, as JSON objects whose key "c" holds the type.
 * Construction only checks the address; connect then makes a fresh socket and passes its events
 * on. send adds the key and receive takes it out again, so the two must agree on it.
 */
#include "server/chat/WebSocketWrapper.h"

#include "core/reporting/Logging.h"
#include "engine/value/Json.h"

#include <stdexcept>

using namespace engine;

WebSocketWrapper::WebSocketWrapper(std::string url) : mUrl(std::move(url)) {
    const std::string scheme = mUrl.substr(0, mUrl.find(':'));
    if (scheme != "ws" && scheme != "wss")
        throw std::invalid_argument("Unsupported protocol: " + scheme);
}

void WebSocketWrapper::connect() {
    // Replacing the socket below drops its handlers too, so the old onClose can't clear the flag.
    _isOpen = false;
    ws = std::make_unique<WebSocket>(mUrl);
    // The socket is ours and ends with us, and its handlers with it.
    ws->onOpen.listen(nobody, [this] {
        // Set before the event, so that a listener already finds isOpen true.
        _isOpen = true;
        onOpen.raise();
    });
    ws->onMessage.listen(nobody, [this](const std::string &text) { receive(text); });
    ws->onError.listen(nobody, [this](const std::string &message) { onError.raise(message); });
    ws->onClose.listen(nobody, [this] {
        _isOpen = false;
        onClose.raise();
    });
    ws->connect();
}

void WebSocketWrapper::close() {
    if (ws)
        ws->close();
}

void WebSocketWrapper::send(std::string_view cmd, ValueMap msg) {
    Helpers::Log("tryign to send " + std::string(cmd));
    msg.set("c", cmd);
    SendString(json::encode(msg));
}

void WebSocketWrapper::SendString(const std::string &text) {
    if (ws)
        ws->send(text);
}

void WebSocketWrapper::receive(const std::string &text) {
    ValueMap frame = json::decode(text).map();
    const Value type = frame["c"];
    // A frame without a text under "c" is dropped silently.
    if (!type.isText())
        return;
    frame.remove("c");
    onMessage.raise(std::string(type.text()), frame);
}
