#pragma once

#include <memory>

class MarrowenAuthority;
class MarrowenAuthorityDevice;
class MarrowenAuthorityServer;

// The authorities of this process, each made on first request.
class Marrowen {
public:
    enum class AuthorityType { Server, Device };

    static MarrowenAuthority &GetAuthority(AuthorityType kind);
    static bool UsesAuthority(AuthorityType kind);
    static void onAppPause(); // and resume
    static void onAppQuit();
};
