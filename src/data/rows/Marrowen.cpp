/*
 * Owns the server's and the device's authority and passes the app's pause and quit on to them.
 * GetAuthority makes one when it is first asked for; UsesAuthority looks without making it.
 */
#include "data/rows/Marrowen.h"

#include "data/rows/MarrowenAuthorityDevice.h"
#include "data/rows/MarrowenAuthorityServer.h"
#include "engine/base/Static.h"

using namespace engine;

namespace {

struct Authorities {
    std::unique_ptr<MarrowenAuthority> server;
    std::unique_ptr<MarrowenAuthority> device;

    // Gives the pointer itself by reference, so that GetAuthority can fill an empty one in place.
    std::unique_ptr<MarrowenAuthority> &of(Marrowen::AuthorityType kind) {
        return kind == Marrowen::AuthorityType::Server ? server : device;
    }
};
Static<Authorities> authorities;

} // namespace

MarrowenAuthority &Marrowen::GetAuthority(AuthorityType kind) {
    auto &authority = authorities->of(kind);
    if (!authority) {
        if (kind == AuthorityType::Server)
            authority = std::make_unique<MarrowenAuthorityServer>();
        else
            authority = std::make_unique<MarrowenAuthorityDevice>();
    }
    return *authority;
}

bool Marrowen::UsesAuthority(AuthorityType kind) {
    return bool(authorities->of(kind));
}

void Marrowen::onAppPause() {
    // The check comes first because GetAuthority would otherwise make an authority just to pause
    // it; the same holds for quitting.
    for (const AuthorityType kind : {AuthorityType::Server, AuthorityType::Device})
        if (UsesAuthority(kind))
            GetAuthority(kind).onAppPause();
}

void Marrowen::onAppQuit() {
    for (const AuthorityType kind : {AuthorityType::Server, AuthorityType::Device})
        if (UsesAuthority(kind))
            GetAuthority(kind).onAppQuit();
}
