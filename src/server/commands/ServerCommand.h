#pragma once

#include "engine/object/Registered.h"
#include "server/requests/ServerRequest.h"

// The base of all command classes, which are nested in ServerBase and Server. Constructing one sends it; nobody keeps
// it.
class ServerCommand : public engine::Registered {
    REGISTERED;

public:
    // How a command leaves the device.
    enum class Sending {
        Standard,           // queued, batched when possible, answered from the cache when a setting allows it
        Batchable,          // queued
        Alone,              // queued, never batched
        Immediate,          // passes the queue
        ImmediateBatchable, // passes the queue, although it says that it could be batched
        Editor,             // passes the queue, on behalf of the staff
    };

protected:
    using Callback = ServerRequest::Callback;

    static void send(Sending sending, const std::string &method, Callback callback, ServerData data = {});
    static void upload(const std::string &method, Callback callback, std::string picture);

    static void syncRequest(const std::string &method, Callback callback, ServerData data = {});
    static void softSyncRequest(const std::string &method, Callback callback, ServerData data, bool sendMarrowenEvents,
                                ServerRequest::SendBehaviour sendBehaviour, ServerRequest::Batchability batchability);
    static void syncEditorRequest(const std::string &method, Callback callback, ServerData data = {});

    // The caller's parameters with the command's own behind them, or in place of those of the same name.
    static ServerData extended(ServerData additionalParameters, const ServerData &own);
};

namespace ServerBase {

using ::ServerCommand;

// The server's time at which the last command on behalf of the staff left; 0 before the first.
int LastRequest();

} // namespace ServerBase

// The game's own commands, and with them all others.
namespace Server {
using namespace ServerBase;
} // namespace Server
