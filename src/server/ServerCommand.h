#pragma once

#include "server/ServerRequest.h"

// The base of all command classes, which are nested in ServerBase and Server. Constructing one sends it.
class ServerCommand {
protected:
    using Callback = ServerRequest::Callback;

    // The standard way: queued, batched when possible, answered from the cache when a setting allows it.
    static void syncRequest(const std::string &method, Callback callback, ServerData data = {});
    static void softSyncRequest(const std::string &method, Callback callback, ServerData data, bool sendMarrowenEvents,
                                ServerRequest::SendBehaviour sendBehaviour, ServerRequest::Batchability batchability);
    static void syncEditorRequest(const std::string &method, Callback callback, ServerData data = {});
};
