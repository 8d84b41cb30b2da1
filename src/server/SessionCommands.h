#pragma once

#include "server/Command.h"

namespace ServerBase {

// Takes along what waits to be told to the server.
class EmptyRequest : ServerCommand {
public:
    EmptyRequest() { syncRequest("EmptyRequest", nullptr); }
};

} // namespace ServerBase
