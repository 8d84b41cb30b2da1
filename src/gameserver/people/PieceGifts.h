#pragma once

#include <string_view>

namespace gameserver {

class Command;

// Neighbours answer a player who asks the club for puzzle pieces. Each gives one piece at most while a puzzle runs, and
// all together as many as the setting "puzzle_gifts_of_neighbours".
namespace pieceGifts {

// A line that the player said in the club's room. Whatever missing pieces it names, such as "A1", it asks for.
void hear(const Command &command, std::string_view line);
// Before each request: hands over the gifts that are due, each with a letter.
void settle(const Command &command);

} // namespace pieceGifts
} // namespace gameserver
