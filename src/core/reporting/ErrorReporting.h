#pragma once

#include "engine/base/Log.h"
#include "engine/value/ValueMap.h"

#include <deque>
#include <string>

// Tells the game server what goes wrong on players' devices: at most ten errors for each context, and never the same
// one twice in a row.
class ErrorReporting {
public:
    // From now on every error in the log is reported.
    static void Initialize();
    // Its listeners from then on: to each line of the log, and to each change of the context, which allows ten more.
    static void ErrorLogRecieved(const std::string &condition, const std::string &stackTrace, engine::LogLevel type);
    static void ErrorReset();

    // One failure; -1 when it has no code.
    static void ErrorOccured(const std::string &condition, engine::LogLevel type, int errorCode = -1,
                             const std::string &stackTrace = {}, const engine::ValueMap &data = {});
    // The newest plain lines and warnings, the oldest first.
    static const std::deque<std::string> &LogHistory();

private:
    static void report(const std::string &condition, std::string_view type, int errorCode,
                       const std::string &stackTrace, const engine::ValueMap &data);
};
