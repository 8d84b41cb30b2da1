#pragma once

#include "engine/value/ValueMap.h"

#include <cstddef>
#include <string>
#include <string_view>

namespace gameserver {

// What the server has to know of a level's layout, the JSON with its rounds of cards.
class Layout {
public:
    explicit Layout(std::string_view text);

    // Why the game couldn't read it; empty when it can. A round without cards is only unfinished work.
    const std::string &mistake() const { return _mistake; }
    bool isPlayable() const { return _mistake.empty() && !_hasEmptyRound; }
    std::size_t cardCount() const { return _cardCount; }
    // Counted from 1; 0 when there is none. Its locks never open, so the round has no end.
    int roundWithoutKey() const { return _roundWithoutKey; }
    // The same for a key that lies below a lock.
    int roundWithLockAboveKey() const { return _roundWithLockAboveKey; }
    // On one line, as a table holds it.
    const std::string &text() const { return _text; }

private:
    std::string _text;
    std::string _mistake;
    bool _hasEmptyRound = false;
    std::size_t _cardCount = 0;
    int _roundWithoutKey = 0;
    int _roundWithLockAboveKey = 0;
};

// Why no player can be dealt that row of "levels", because it couldn't be begun or won; empty when one can.
std::string obstacleToApproval(const engine::ValueMap &level);

} // namespace gameserver
