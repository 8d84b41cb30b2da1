#pragma once

#include <cstdint>
#include <string_view>

namespace gameserver {

class Command;
class Rows;

// Neighbours answer a player who asks the club for puzzle pieces. Each gives one piece at most while a puzzle runs, and
// all together as many as the setting "puzzle_gifts_of_neighbours".
namespace pieceGifts {

// A line that the player said in the club's room. Whatever pieces it names, such as "A1", it asks for.
void hear(Rows &rows, std::int64_t player, std::string_view line, std::int64_t now);
// Before each request: the gifts that are due, of pieces that are still missing.
void settle(const Command &command);

} // namespace pieceGifts
} // namespace gameserver
