#pragma once

#include <string_view>

// Messages for developers: printed only when the signed-in player's row asks for them. What must always be heard goes
// to engine::log instead.
namespace Helpers {

void Log(std::string_view message, std::string_view group = "Default");
void LogWarning(std::string_view message, std::string_view group = "Default");
void LogError(std::string_view message, std::string_view group = "Default");

} // namespace Helpers
