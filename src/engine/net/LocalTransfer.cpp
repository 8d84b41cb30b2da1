/*
 * Answers a request through a handler in this process: the constructor completes the message with
 * the address, the first step asks the handler, and that step or a later one ends the exchange
 * when the delay is over.
 */
#include "engine/net/LocalTransfer.h"

#include "engine/base/Log.h"
#include "engine/base/Time.h"

namespace engine {

LocalTransfer::LocalTransfer(HttpExchange &exchange, const WebAddress &address, Network::Handler handler)
    : _exchange(exchange), _handler(std::move(handler)), _sent(Time::unscaled()) {
    HttpMessage &message = exchange.message;
    message.host = address.hostName();
    message.path = address.path;
    std::vector<HttpField> query = address.queryFields();
    message.fields.insert(message.fields.begin(), query.begin(), query.end());
}

void LocalTransfer::step() {
    if (const Network::Handler handler = std::exchange(_handler, nullptr))
        if (!guarded([&] { _answer = handler(_exchange.message); }))
            _answer.status = 500;
    // The delay counts from construction: sent at 10.0 with a delay of 2, the exchange ends in the
    // first step at 12.0 or later.
    if (_exchange.isDone || Time::unscaled() < _sent + _answer.delay)
        return;
    _exchange.answer = std::move(_answer.content);
    _exchange.end(_answer.status, _answer.status == 0 ? "the connection broke" : "");
}

} // namespace engine
