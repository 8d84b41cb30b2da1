#pragma once

#include <string>
#include <vector>

namespace stage {

// What a designer would reject on the present screen, a sentence each, beginning with the object's path.
std::vector<std::string> flawsOnScreen();

} // namespace stage
