#pragma once

#include <string>

namespace engine::clipboard {

// Without a window nothing happens.
void put(const std::string &text);

} // namespace engine::clipboard
