#pragma once

#include <cstdint>
#include <string>

// The pieces of a puzzle. Their indexes count row by row from the upper left corner.
namespace PuzzleGrid {

inline constexpr int columns = 5, rows = 4;

// "A1" to "E4", as players call it: the letter is the column.
inline std::string nameOf(std::int64_t index) {
    return char('A' + index % columns) + std::to_string(index / columns + 1);
}

} // namespace PuzzleGrid

// Asks `CollectionConvert` to turn one of `Currency::PuzzlePieces` into a piece of the puzzle.
inline constexpr int waitingPieces = 1;
