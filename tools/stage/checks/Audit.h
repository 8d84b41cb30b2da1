#pragma once

#include <string>
#include <vector>

namespace stage {

class Books;

// Where the game and its server don't agree on what the player owns: a sentence for each column. Ask when no command is
// under way.
std::vector<std::string> disagreements(Books &books);

} // namespace stage
