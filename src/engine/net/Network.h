#pragma once

#include "engine/net/HttpMessage.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>

struct x509_store_st;

namespace engine {

class LocalSocket;

// What holds for all connections of the process: whether there is a network, whom to trust, and which hosts live in
// this very process.
class Network {
public:
    // Whether the device reports any network. Without one every transfer fails.
    static bool isReachable();
    static void setReachable(bool reachable);

    // Certificates of this authority count as good too, beside those that the device trusts. For the servers of
    // developers and tests.
    static void trust(const std::string &certificate); // in PEM form
    // Everyone whose certificates count, read once for all connections: it can take longer than a frame.
    static const std::shared_ptr<x509_store_st> &authorities();

    // Requests to this host never touch the network: the handler answers them, on the main thread and in the order of
    // sending.
    using Handler = std::function<HttpAnswer(const HttpMessage &)>;
    static void serve(std::string_view host, Handler handler);
    // None when the host is a real one.
    static const Handler *server(std::string_view host);

    // The same for web sockets: the greeter gets the server's end of each new connection.
    using Greeter = std::function<void(const std::shared_ptr<LocalSocket> &)>;
    static void greet(std::string_view host, Greeter greeter);
    static const Greeter *greeter(std::string_view host);
};

} // namespace engine
