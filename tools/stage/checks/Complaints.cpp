/*
 * Gathers complaints in `_open` until the end of a line, where either `raise` throws them all as
 * one Failure or `print` shows them and moves them to `_printed`. A final `raise` then still
 * fails, with the count of the printed ones.
 */
#include "tools/stage/checks/Complaints.h"

#include "engine/base/Log.h"
#include "tools/stage/Words.h"

#include <algorithm>
#include <cstdio>
#include <utility>

using namespace engine;

namespace stage {

void Complaints::listenToLog() {
    log::listen([this](const std::string &text, const std::string &, LogLevel level) {
        if (level != LogLevel::Plain)
            add("the game logged: " + text);
    });
}

void Complaints::add(const std::string &complaint) {
    const auto excuses = [&](const std::string &text) { return complaint.find(text) != std::string::npos; };
    if (std::ranges::none_of(_allowed, excuses) && std::ranges::find(_open, complaint) == _open.end())
        _open.push_back(complaint);
}

void Complaints::raise() {
    std::string all;
    // Emptied before the throw, so that the same complaints aren't raised again by the next call.
    for (const std::string &complaint : std::exchange(_open, {}))
        all += (all.empty() ? "" : "\n") + complaint;
    if (!_printed.empty())
        all += (all.empty() ? "" : "\n") + std::to_string(std::exchange(_printed, {}).size()) + " found, see above";
    if (!all.empty())
        throw Failure(all);
}

void Complaints::print(std::string_view line) {
    // `_printed` outlasts the line, so a complaint that comes back at a later one isn't shown
    // twice.
    for (const std::string &complaint : std::exchange(_open, {}))
        if (_printed.insert(complaint).second)
            std::printf("%.*s: found: %s\n", int(line.size()), line.data(), complaint.c_str());
}

} // namespace stage
