/*
 * Turns errors from the log, and failures passed in directly, into ErrorLog commands. ErrorOccured
 * sorts by level: plain lines and warnings go to a short history that accompanies later reports,
 * assertions are dropped, and the rest goes to report. There the limit, the comparison with the
 * last error and the ignore list decide whether anything is sent. A change of context resets the
 * count, but not the last error.
 */
#include "core/reporting/ErrorReporting.h"

#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "core/reporting/ErrorLog.h"
#include "engine/base/Static.h"
#include "engine/value/Convert.h"
#include "engine/value/Digest.h"
#include "engine/value/Enum.h"
#include "engine/value/ValueList.h"

#include <algorithm>

using namespace engine;

namespace {

struct State {
    int errorCount = 0; // reports since the context changed
    std::string lastError;
    std::deque<std::string> logHistory;
    bool isReporting = false; // an error in here must not lead to the next report
};
Static<State> state;

constexpr int mostErrors = 10;
constexpr std::size_t longestHistory = 10;

// An entry matches anywhere in the message, with case: "timeout" ignores "Request timeout after 5
// s". An empty entry would be found in every message and silence all reports, so it is skipped.
bool isIgnored(const std::string &condition) {
    const ValueList ignored = Helpers::settingList("ignored_errors").list();
    return std::ranges::any_of(ignored, [&](const Value &entry) {
        const std::string text = convert::toText(entry);
        return !text.empty() && condition.find(text) != std::string::npos;
    });
}

} // namespace

void ErrorReporting::Initialize() {
    log::listen(ErrorLogRecieved);
    Game::OnContextChange().listen(nobody, [](const auto &, const auto &) { ErrorReset(); });
}

void ErrorReporting::ErrorLogRecieved(const std::string &condition, const std::string &stackTrace, LogLevel type) {
    ErrorOccured(condition, type, -1, stackTrace);
}

void ErrorReporting::ErrorReset() {
    state->errorCount = 0;
}

const std::deque<std::string> &ErrorReporting::LogHistory() {
    return state->logHistory;
}

void ErrorReporting::ErrorOccured(const std::string &condition, LogLevel type, int errorCode,
                                  const std::string &stackTrace, const ValueMap &data) {
    if (type == LogLevel::Warning || type == LogLevel::Plain) {
        state->logHistory.push_back(condition);
        if (state->logHistory.size() > longestHistory)
            state->logHistory.pop_front();
    } else if (type != LogLevel::Assertion && !std::exchange(state->isReporting, true)) {
        guarded([&] { report(condition, enumName(type), errorCode, stackTrace, data); });
        state->isReporting = false;
    }
}

void ErrorReporting::report(const std::string &condition, std::string_view type, int errorCode,
                            const std::string &stackTrace, const ValueMap &data) {
    // The hash covers message, trace and level, so the same words from another place count as a
    // new error. Only the last one is remembered: A, A, B, A sends A, B, A. Ignored errors neither
    // use up the limit nor replace the last error.
    const std::string error = digest::md5(condition + stackTrace + std::string(type));
    if (state->errorCount >= mostErrors || error == state->lastError || isIgnored(condition))
        return;
    ++state->errorCount;
    state->lastError = error;

    // A deep copy, so that the entries added below don't show up in the caller's map.
    ValueMap details = data.deepCopy();
    details.set("condition", condition);
    details.set("stackTrace", stackTrace);
    details.set("type", type);
    // All uses of missing objects have the same words: the place tells them apart.
    const bool isNullReference = condition.find("NullReferenceException") != std::string::npos;
    // Only the first line of the trace is used; without a line break find gives npos and substr
    // takes the whole trace.
    ServerBase::ErrorLog("[C] " + (isNullReference ? "[NR]" + stackTrace.substr(0, stackTrace.find('\n')) : condition),
                         errorCode, details, nullptr);
}
