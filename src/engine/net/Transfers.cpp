/*
 * Keeps the list of exchanges under way and moves them on with each call of finish. begin lists an
 * exchange before it checks anything, so one that fails at once is called back like the others.
 * finish steps the transfers, applies the time limits, takes the finished exchanges off the list
 * and calls them back last.
 */
#include "engine/net/Transfers.h"

#include "engine/base/Static.h"
#include "engine/base/Time.h"
#include "engine/net/Connections.h"
#include "engine/net/HttpExchange.h"
#include "engine/net/LocalTransfer.h"
#include "engine/net/Network.h"
#include "engine/net/WebAddress.h"

namespace engine {

namespace {
struct State {
    Connections connections; // outlives the transfers that use it
    std::vector<std::shared_ptr<HttpExchange>> exchanges;

    // This body runs before the members are destroyed, so the transfers go while the connections
    // still exist.
    ~State() {
        // Whoever holds a request may keep it longer than the connections exist.
        for (const auto &exchange : exchanges)
            exchange->transfer.reset();
    }
};
Static<State> state;
} // namespace

void Transfers::begin(const std::shared_ptr<HttpExchange> &exchange) {
    // Beginning an exchange that is running or over changes nothing.
    if (exchange->transfer || exchange->isDone)
        return;
    exchange->lastHeard = Time::unscaled();
    tellLater(exchange);
    const auto address = WebAddress::parse(exchange->address, {"http", "https"});
    if (!Network::isReachable())
        exchange->end(0, "there is no network");
    else if (!address)
        exchange->end(0, "not a web address: " + exchange->address);
    else if (const Network::Handler *handler = Network::server(address->hostName()))
        exchange->transfer = std::make_shared<LocalTransfer>(*exchange, *address, *handler);
    else {
        exchange->address = address->text;
        exchange->transfer = state->connections.begin(*exchange);
    }
}

void Transfers::tellLater(const std::shared_ptr<HttpExchange> &exchange) {
    // Finished exchanges wait for a later frame: asked for in frame 10, one is called back in
    // frame 11 at the earliest, even if it failed at once.
    exchange->askedIn = Time::frames();
    // A second entry would mean a second callback.
    if (std::find(state->exchanges.begin(), state->exchanges.end(), exchange) == state->exchanges.end())
        state->exchanges.push_back(exchange);
}

void Transfers::finish() {
    if (state->exchanges.empty())
        return;
    state->connections.step();
    // By index, because such a request appends to the list and would invalidate iterators. The
    // size is read anew each time, so the new exchange is stepped in this same pass.
    for (std::size_t i = 0; i < state->exchanges.size(); ++i) // a server in this process may send requests itself
        if (const auto transfer = state->exchanges[i]->transfer)
            transfer->step();
    for (const auto &exchange : state->exchanges) {
        if (exchange->deadline && Time::unscaled() > *exchange->deadline)
            exchange->giveUp("the answer took too long");
        // Unlike the deadline, this limit moves: last heard at 100 with a longest silence of 20,
        // the exchange is given up after 120.
        if (exchange->longestSilence && Time::unscaled() > exchange->lastHeard + *exchange->longestSilence)
            exchange->giveUp("the line has gone silent");
    }
    // Collected first and called after the list is settled, since a callback may begin new
    // exchanges and so change it.
    std::vector<std::shared_ptr<HttpExchange>> ended;
    std::erase_if(state->exchanges, [&](const std::shared_ptr<HttpExchange> &exchange) {
        const bool isOver = exchange->isDone && exchange->askedIn < Time::frames();
        if (isOver)
            ended.push_back(exchange);
        return isOver;
    });
    for (const auto &exchange : ended) {
        exchange->transfer.reset();
        exchange->callBack();
    }
}

} // namespace engine
