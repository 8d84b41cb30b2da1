#pragma once

#include "engine/value/ValueMap.h"
#include "server/commands/ServerCommand.h"

namespace ServerBase {

// A report of an error, with what the device and the screen were like.
class ErrorLog : public ServerCommand {
public:
    ErrorLog(const std::string &command, int value, engine::ValueMap details, Callback callback);
};

} // namespace ServerBase
