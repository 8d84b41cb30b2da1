#pragma once

#include <string>

namespace engine {

// The functions that led here, one a line, innermost first.
std::string currentStack();

// The stack at the place where the newest exception was thrown.
std::string thrownStack();

} // namespace engine
