#pragma once

#include "engine/net/HttpExchange.h"

#include <memory>

namespace engine {

// The process's connections to web servers. They are kept open between requests.
class Connections {
public:
    Connections() = default;
    ~Connections();
    Connections(const Connections &) = delete;
    Connections &operator=(const Connections &) = delete;

    std::shared_ptr<Transfer> begin(HttpExchange &exchange);
    // Sends and receives what is ready, without waiting.
    void step();

private:
    void *_multi = nullptr; // curl's own handle, made by the first request
};

} // namespace engine
