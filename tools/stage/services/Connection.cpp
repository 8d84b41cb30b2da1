/*
 * Stands between the game and the server inside it and spoils the traffic as told. connectTo()
 * wraps what already serves a host, and the wrapper looks at the current setting on every request,
 * so setConnection() takes effect at any time. Sockets are remembered as they open, so that losing
 * the connection can close them.
 */
#include "tools/stage/services/Connection.h"

#include "engine/base/Static.h"
#include "engine/net/LocalSocket.h"
#include "engine/value/Enum.h"
#include "tools/stage/Words.h"

#include <limits>

using namespace engine;

namespace stage {

namespace {

Static<Connection> current;
Static<std::vector<std::weak_ptr<LocalSocket>>> sockets;

HttpAnswer answerOver(const Network::Handler &server, const HttpMessage &request) {
    // These three answer without asking the server, so its state stays as it was.
    switch (*current) {
    case Connection::Failing:
        return {.status = 503, .content = {}};
    case Connection::Refusing:
        return {.content = R"({"code": 0})"};
    case Connection::Nonsense:
        return {.content = "<html>Welcome to our hotel</html>"};
    default:
        break;
    }
    // The server does its work all the same.
    HttpAnswer answer = server(request);
    if (*current == Connection::Late)
        answer.delay = 5;
    // The server has acted on the request, but its answer never arrives.
    if (*current == Connection::Silent)
        answer.delay = std::numeric_limits<float>::infinity();
    return answer;
}

} // namespace

Connection connectionNamed(std::string_view name) {
    const auto connection = parseAuthoredEnum<Connection>(name);
    if (!connection || enumName(*connection).empty())
        throw Failure("there is no network \"" + std::string(name) + "\"");
    return *connection;
}

void setConnection(Connection connection) {
    *current = connection;
    Network::setReachable(connection != Connection::Gone);
    if (connection != Connection::Gone)
        return;
    // The list is emptied before the loop, so a callback that opens a new socket can't disturb it.
    // Sockets that are gone already are skipped.
    for (const auto &held : std::exchange(*sockets, {}))
        if (const auto socket = held.lock()) {
            // Called through a copy, which survives even if the callback replaces its own handler.
            if (const auto tellServer = socket->onClose)
                tellServer();
            socket->close();
        }
}

Connection connection() {
    return *current;
}

void connectTo(std::string_view host) {
    // The handler is copied into the wrapper, because serve() puts the wrapper in its place.
    // Connecting a host twice would wrap it twice.
    if (const Network::Handler *server = Network::server(host))
        Network::serve(host, [server = *server](const HttpMessage &request) { return answerOver(server, request); });
    if (const Network::Greeter *greeter = Network::greeter(host))
        Network::greet(host, [greeter = *greeter](const std::shared_ptr<LocalSocket> &socket) {
            sockets->push_back(socket);
            greeter(socket);
        });
}

} // namespace stage
