#pragma once

#include <string>
#include <vector>

namespace stage {

// The texts on the present screen that lie partly behind a picture, a sentence each. What can be seen through is fine,
// and so is what slides over a screen for a while, such as the chat.
std::vector<std::string> coveredTexts();

} // namespace stage
