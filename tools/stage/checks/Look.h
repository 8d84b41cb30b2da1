#pragma once

#include <string>
#include <vector>

namespace stage {

// What a designer would reject on the present screen, a sentence each, beginning with the object's path.
std::vector<std::string> flawsOnScreen();
// Only the texts that don't fit where they stand, which is right also while things move.
std::vector<std::string> textsThatDoNotFit();

} // namespace stage
