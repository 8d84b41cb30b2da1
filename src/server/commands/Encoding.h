#pragma once

#include "engine/value/ValueMap.h"

#include <string>
#include <string_view>
#include <vector>

// How values travel as parameters of commands. Lists have three forms; the server knows which command wants which.
namespace command {

std::string encode(int number);
std::string encode(bool flag);     // "1" or "0"
std::string encode(float number);  // up to 7 digits
std::string encode(double number); // up to 15 digits
inline std::string encode(std::string_view text) {
    return std::string(text);
}
std::string encode(const engine::ValueMap &map); // as JSON

std::string joined(const std::vector<std::string> &texts); // "a,b"
std::string joined(const std::vector<int> &numbers);       // "3, 5"
std::string jsonList(const std::vector<std::string> &texts);

} // namespace command
