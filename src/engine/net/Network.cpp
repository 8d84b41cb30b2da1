#include "engine/net/Network.h"

#include "engine/base/Static.h"

#include <map>

namespace engine {

namespace {
struct State {
    bool reachable = true;
    std::string trusted;
    std::map<std::string, Network::Handler, std::less<>> servers;
    std::map<std::string, Network::Greeter, std::less<>> greeters;
};
Static<State> state;

template <class Map> const typename Map::mapped_type *find(const Map &map, std::string_view host) {
    const auto found = map.find(host);
    return found == map.end() ? nullptr : &found->second;
}
} // namespace

bool Network::isReachable() {
    return state->reachable;
}
void Network::setReachable(bool reachable) {
    state->reachable = reachable;
}

void Network::trust(std::string certificate) {
    state->trusted = std::move(certificate);
}
const std::string &Network::trusted() {
    return state->trusted;
}

void Network::serve(std::string_view host, Handler handler) {
    state->servers.insert_or_assign(std::string(host), std::move(handler));
}
const Network::Handler *Network::server(std::string_view host) {
    return find(state->servers, host);
}

void Network::greet(std::string_view host, Greeter greeter) {
    state->greeters.insert_or_assign(std::string(host), std::move(greeter));
}
const Network::Greeter *Network::greeter(std::string_view host) {
    return find(state->greeters, host);
}

} // namespace engine
