#pragma once

#include <string>
#include <string_view>

namespace stage {

class Stage;
class Words;

// A kind of line in a script. A new one is a function and a row in Lines.cpp: it takes its words, acts through
// `stage.driver()`, and throws a Failure if the game isn't as the script says.
struct Line {
    std::string_view name;
    std::string_view arguments;
    void (*perform)(Stage &stage, Words &words);
};

// Throws a Failure if there is none.
const Line &lineNamed(const std::string &name);
std::string usageOfLines();

} // namespace stage
