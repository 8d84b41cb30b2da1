#pragma once

#include "engine/object/Registered.h"
#include "server/ServerRequest.h"

#include <string_view>

// The base of all command classes, which are nested in ServerBase and Server. Constructing one sends it; nobody keeps
// it. The callback may be none.
class ServerCommand : public engine::Registered {
    REGISTERED;

protected:
    using Callback = ServerRequest::Callback;

    // The standard way: queued, batched when possible, answered from the cache when a setting allows it.
    static void syncRequest(const std::string &method, Callback callback, ServerData data = {});
    static void softSyncRequest(const std::string &method, Callback callback, ServerData data, bool sendMarrowenEvents,
                                ServerRequest::SendBehaviour sendBehaviour, ServerRequest::Batchability batchability);
    // At once, on behalf of the staff.
    static void syncEditorRequest(const std::string &method, Callback callback, ServerData data = {});
};
