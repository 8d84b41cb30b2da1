#pragma once

#include "engine/value/Gzip.h"

#include <deque>
#include <string>
#include <string_view>

namespace gameserver {

// Packs answers, so that a slow line is enough. The long ones bring the game tables and differ only in their last
// words: what comes before is packed once for all players.
class AnswerPacker {
public:
    std::string pack(std::string_view answer);

private:
    std::deque<engine::gzip::Beginning> _known; // the newest first
};

} // namespace gameserver
