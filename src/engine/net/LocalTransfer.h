#pragma once

#include "engine/net/HttpExchange.h"
#include "engine/net/Network.h"
#include "engine/net/WebAddress.h"

namespace engine {

// A request to a server inside this process.
class LocalTransfer final : public Transfer {
public:
    LocalTransfer(HttpExchange &exchange, const WebAddress &address, Network::Handler handler);
    void step() override;

private:
    HttpExchange &_exchange;
    Network::Handler _handler; // none once it was asked
    HttpAnswer _answer;
    double _sent;
};

} // namespace engine
