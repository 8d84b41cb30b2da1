/*
 * Gathers findings that needn't stop a script at once, and throws them together as one Failure
 * with a line for each when raise is called.
 */
#include "tools/stage/Complaints.h"

#include "engine/base/Log.h"
#include "tools/stage/Words.h"

#include <algorithm>
#include <utility>

using namespace engine;

namespace stage {

void Complaints::listenToLog() {
    log::listen([this](const std::string &text, const std::string &, LogLevel level) {
        if (level != LogLevel::Plain && level != LogLevel::Warning)
            add("the game logged: " + text);
    });
}

// An allowed text excuses every complaint that contains it. A repeated complaint is dropped only
// while the first one is still open.
void Complaints::add(const std::string &complaint) {
    const auto excuses = [&](const std::string &text) { return complaint.find(text) != std::string::npos; };
    if (std::ranges::none_of(_allowed, excuses) && std::ranges::find(_open, complaint) == _open.end())
        _open.push_back(complaint);
}

void Complaints::raise() {
    std::string all;
    // The list is emptied before the throw, so the next raise doesn't tell the same again.
    for (const std::string &complaint : std::exchange(_open, {}))
        all += (all.empty() ? "" : "\n") + complaint;
    if (!all.empty())
        throw Failure(all);
}

} // namespace stage
