#pragma once

#include <cstdint>

// What makes a table card harder to play. Layouts hold these numbers.
enum class Trap {
    None,
    BalloonUp,   // its rank rises with every other play and every draw
    BalloonDown, // its rank falls likewise
    Key,         // the locks open when the last key has been played
    Lock,
    Horse, // must be played twice
};

constexpr bool isTrap(std::int64_t number) {
    return number >= int(Trap::None) && number <= int(Trap::Horse);
}
