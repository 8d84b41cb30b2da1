#pragma once

#include <string>
#include <vector>

namespace stage {

// The texts on the present screen of which a letter can't be seen, a sentence each: a picture lies over it, or it is as
// its ground. What can be seen through is fine, and so is what slides over a screen for a while, such as the chat.
std::vector<std::string> coveredTexts();

} // namespace stage
