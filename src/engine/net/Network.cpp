/*
 * Keeps the network settings of the whole process in one static state: the reachable flag, the
 * certificate store and two maps from host name to callback. The store is made when first asked
 * for, and trust adds to that same store. A look-up gives a pointer into its map, or null for an
 * unknown host.
 */
#include "engine/net/Network.h"

#include "engine/base/Log.h"
#include "engine/base/Static.h"

#include <map>
#include <openssl/pem.h>
#include <openssl/x509_vfy.h>

namespace engine {

namespace {
struct State {
    bool reachable = true;
    std::shared_ptr<X509_STORE> authorities;
    std::map<std::string, Network::Handler, std::less<>> servers;
    std::map<std::string, Network::Greeter, std::less<>> greeters;
};
Static<State> state;

// The pointer stays good while other hosts are added, since map nodes don't move; registering the
// same host again changes the function it points to.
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

const std::shared_ptr<X509_STORE> &Network::authorities() {
    if (!state->authorities) {
        // OpenSSL's store needs its own release function, so the shared pointer is given one.
        state->authorities.reset(X509_STORE_new(), X509_STORE_free);
        X509_STORE_set_default_paths(state->authorities.get());
    }
    return state->authorities;
}

void Network::trust(const std::string &certificate) {
    const std::unique_ptr<BIO, decltype(&BIO_free)> text(BIO_new_mem_buf(certificate.data(), int(certificate.size())),
                                                         &BIO_free);
    const std::unique_ptr<X509, decltype(&X509_free)> read(PEM_read_bio_X509(text.get(), nullptr, nullptr, nullptr),
                                                           &X509_free);
    // The store takes its own reference, so the local one can be freed here. A text without a
    // readable certificate gives null and never reaches the store.
    if (!read || !X509_STORE_add_cert(authorities().get(), read.get()))
        log::error("can't read the certificate of an authority");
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
