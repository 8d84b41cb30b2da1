// The game server as a program of its own, for several players.
#include "engine/base/Log.h"
#include "engine/device/Folder.h"
#include "engine/object/Waiting.h"
#include "engine/value/Convert.h"
#include "gameserver/GameServer.h"
#include "gameserver/hosting/Listener.h"

#include <algorithm>
#include <csignal>
#include <iostream>
#include <map>
#include <sys/eventfd.h>

namespace {

constexpr const char *usage = R"(usage: gameserver [--OPTION VALUE]…
    --listen       127.0.0.1, for this machine alone; another of its addresses, or :: for all of them
    --port         8080, or another one
    --host         the name by which players reach this machine; localhost
    --players      the file with all players
    --certificate  a file in PEM form: players then connect over https
    --key          the certificate's private key
    --staff        the number of a player who may use the level editor from now on
    --no-staff     the number of one who no longer may
)";

std::uint16_t readPort(const std::string &text) {
    const auto port = engine::convert::parseInteger(text);
    if (!port || *port < 1 || *port > 65535)
        throw std::runtime_error("\"" + text + "\" is no port: a number from 1 to 65535");
    return std::uint16_t(*port);
}

// The name or number alone, as it stands in an address. Some give the whole address.
std::string readHost(const std::string &text) {
    constexpr std::string_view endOfScheme = "://";
    const std::size_t scheme = text.find(endOfScheme);
    std::string host = scheme == text.npos ? text : text.substr(scheme + endOfScheme.size());
    host = host.substr(0, host.find('/'));
    const bool hasBrackets = host.starts_with('[');
    const bool needsBrackets = !hasBrackets && std::ranges::count(host, ':') > 1; // such as ::1
    if (!needsBrackets)
        host = host.substr(0, host.find(':', hasBrackets ? host.find(']') : 0));
    if (host.find_first_not_of("[ ]") == host.npos)
        throw std::runtime_error("\"" + text + "\" has no name: --host takes that by which players reach this machine");
    if (host != text)
        engine::log::plain("--host is taken as " + host + ": scheme and port follow from the other options");
    return needsBrackets ? "[" + host + "]" : host;
}

// Can be read once the host wants the server to stop.
const int stop = ::eventfd(0, EFD_CLOEXEC);

// In place of an end at any moment, which leaves a part of the players in the log beside their file.
void stopBySignal() {
    for (const int signal : {SIGINT, SIGTERM, SIGHUP}) {
        struct sigaction action = {};
        ::sigaction(signal, nullptr, &action);
        if (action.sa_handler == SIG_IGN) // as by nohup
            continue;
        action.sa_handler = [](int) { ::eventfd_write(stop, 1); };
        // A second Ctrl+C ends the server at once. A closed terminal may send its signal twice by itself.
        action.sa_flags = SA_RESTART | (signal == SIGINT ? int(SA_RESETHAND) : 0);
        ::sigaction(signal, &action, nullptr);
    }
}

void run(std::map<std::string, std::string> options) {
    const std::uint16_t port = readPort(options["port"]);
    const bool isSecure = !options["certificate"].empty();
    if (!isSecure && !options["key"].empty())
        throw std::runtime_error("--key needs a --certificate too: without one, players would connect over http");
    if (options["players"].empty())
        throw std::runtime_error(
            "--players needs the name of a file: without one, all players would end with the server");
    const std::string place = readHost(options["host"]) + ":" + options["port"];
    std::signal(SIGPIPE, SIG_IGN); // what reads the log may end first
    gameserver::GameServer server({.assets = engine::Folder::resources().path("gameserver"),
                                   .players = options["players"],
                                   .signature = {},
                                   .chat = (isSecure ? "wss://" : "ws://") + place,
                                   .isInsideGame = false});
    stopBySignal(); // only now: a large file takes long to open, and that may end at any moment
    for (const std::string option : {"staff", "no-staff"})
        if (!options[option].empty())
            server.setStaff(engine::convert::parseInteger(options[option]).value_or(0), option == "staff");
    gameserver::Listener listener(server, {.address = options["listen"],
                                           .port = port,
                                           .certificate = options["certificate"],
                                           .key = options["key"],
                                           .stop = stop});
    engine::log::plain("listening on " + options["listen"] + "; players connect to " +
                       (isSecure ? "https://" : "http://") + place);
    while (listener.serve(std::chrono::seconds(1))) {
        engine::guarded([&] { server.chat().passTime(); });
        engine::guarded([&] { server.editedLevels().followDisk(); });
        engine::waiting::runNextFrame(); // brings what the disk's thread has to report
    }
    engine::log::plain("stopping once all players are in their file");
    server.close();
}

} // namespace

int main(int count, char **arguments) try {
    const engine::Folder home(engine::Folder::ofUser("pellwick-server"));
    home.create("");
    std::map<std::string, std::string> options{{"listen", gameserver::Listener::Setup().address},
                                               {"port", "8080"},
                                               {"host", "localhost"},
                                               {"players", home.path("players.db")},
                                               {"certificate", ""},
                                               {"key", ""},
                                               {"staff", ""},
                                               {"no-staff", ""}};
    for (int i = 1; i < count; i += 2) {
        const auto option = options.find(std::string(arguments[i]).erase(0, 2));
        if (option == options.end() || i + 1 == count) {
            std::cerr << usage;
            return 2;
        }
        option->second = arguments[i + 1];
    }
    run(options);
} catch (const std::exception &error) {
    engine::log::error(error.what());
    return 1;
}
