#pragma once

#include "server/requests/ServerRequest.h"

#include <functional>
#include <string>

// One form on its way to the game server.
struct ServerPost {
    std::string address;
    ServerData fields;
    ServerData files; // names and bytes
    std::string id;   // the same whenever the same thing is sent again
};

// Carries forms to the game server. For developers it can make the connection as bad as theirs is good.
class ServerRequest::RequestMaker {
public:
    // Exactly one of the two is called, in a later frame.
    static void request(ServerPost post, std::function<void(const std::string &answer)> callback,
                        std::function<void()> failed);

    // How much of the answer to the newest request has come, from 0 to 1; 0 when nothing is under way.
    static float Progress();

    // Whether the game server has last shown a certificate that counts, or needed none.
    static bool IsServerTrusted();

    // Whether its disk has last taken what the game asked for.
    static bool CanServerKeep();

    // For a new request.
    static std::string newId();
};
