#pragma once

#include "data/rows/MarrowenAuthority.h"

// Mirrors the data that the game server owns. Its sign-in gives every later command its `auth`.
class MarrowenAuthorityServer final : public MarrowenAuthority {
public:
    MarrowenAuthorityServer() : MarrowenAuthority(false) {}
    static MarrowenAuthorityServer &Singleton();

    std::shared_ptr<User> me() override;
    using MarrowenAuthority::authenticate;
    void authenticate(const engine::ValueMap &credentials, Answer callback) override;

private:
    std::string _userId;
};
