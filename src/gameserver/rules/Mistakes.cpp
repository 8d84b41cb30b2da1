/*
 * Gathers complaints as lines of text while the tables are read, and turns them into one exception
 * only when somebody asks.
 */
#include "gameserver/rules/Mistakes.h"

#include <stdexcept>

namespace gameserver {

void Mistakes::add(std::string_view place, std::string_view reason) {
    _all.push_back(std::string(place) + ": " + std::string(reason));
}

void Mistakes::throwIfAny() const {
    std::string lines;
    for (const std::string &mistake : _all)
        lines += (lines.empty() ? "" : "\n") + mistake;
    if (!lines.empty())
        throw std::runtime_error(lines);
}

} // namespace gameserver
