#pragma once

#include <chrono>
#include <cstdint>
#include <memory>
#include <string>

namespace gameserver {

class GameServer;

// Puts a game server on the network: HTTP for the commands and web sockets for the chat, on one port. It works only
// within `serve`, on the caller's thread, and holds its clients to Limits.h.
class Listener {
public:
    struct Setup {
        std::string address = "127.0.0.1"; // "::" is every address of the machine
        std::uint16_t port = 0;            // 0 takes a free one
        std::string certificate;           // a PEM file, for TLS
        std::string key;                   // the certificate's private key
        int stop = -1;                     // a file descriptor: `serve` ends as soon as there is something to read
    };

    // Throws when the port is taken or the files can't be read.
    Listener(GameServer &server, const Setup &setup);
    ~Listener();

    std::uint16_t port() const;

    // Serves the clients for that long, then closes the connections that have kept the server waiting. False when it
    // was stopped.
    bool serve(std::chrono::milliseconds duration);

private:
    class Sockets;

    std::unique_ptr<Sockets> _sockets;
};

} // namespace gameserver
