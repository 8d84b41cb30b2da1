#pragma once

#include "data/rows/MarrowenAuthority.h"

// Owns what lives only on this device. Its one player signs in without asking anybody.
class MarrowenAuthorityDevice final : public MarrowenAuthority {
public:
    MarrowenAuthorityDevice() : MarrowenAuthority(true) {}
    static MarrowenAuthorityDevice &Singleton();

    std::shared_ptr<User> me() override { return _me; }
    using MarrowenAuthority::authenticate;
    void authenticate(const engine::ValueMap &credentials, Answer callback) override;

private:
    std::shared_ptr<User> _me;
};
