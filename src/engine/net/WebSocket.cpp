/*
 * Puts one interface before two kinds of line, one to a greeter in this process and one over the
 * network. Either line gets the shared reports object, through which its events come back.
 */
#include "engine/net/WebSocket.h"

#include "engine/net/LocalSocket.h"
#include "engine/net/Network.h"
#include "engine/net/SocketLine.h"
#include "engine/net/SocketReports.h"

namespace engine {

static WebAddress readAddress(const std::string &text) {
    if (auto address = WebAddress::parse(text, {"ws", "wss"}))
        return *address;
    throw std::invalid_argument("Unsupported protocol: " + text.substr(0, text.find("://")));
}

WebSocket::WebSocket(const std::string &address)
    : _address(readAddress(address)), _reports(std::make_shared<SocketReports>(*this)) {}

WebSocket::~WebSocket() {
    // Comes first, so that nothing the closing line reports can reach the events of a socket being
    // destroyed.
    _reports->end();
    close();
}

void WebSocket::connect() {
    if (_line)
        return;
    if (!Network::isReachable()) {
        _reports->failed("there is no network");
        _reports->closed();
    } else if (const Network::Greeter *greeter = Network::greeter(_address.hostName()))
        _line = LocalSocket::connect(*greeter, _reports);
    else
        _line = SocketLine::connect(_address, _reports);
}

void WebSocket::send(std::string bytes) {
    if (_line)
        _line->send(std::move(bytes));
}

void WebSocket::close() {
    if (_line)
        _line->close();
}

} // namespace engine
