#pragma once

#include <string_view>

// Messages for developers: printed only when the signed-in player's row asks for them. What must always be heard goes
// to engine::log instead.
namespace Helpers {

inline constexpr std::string_view LogDefault = "Default";
inline constexpr std::string_view LogMain = "Main";
inline constexpr std::string_view LogSystem = "System";
inline constexpr std::string_view LogUI = "UI";
inline constexpr std::string_view LogAnimation = "Animation";
inline constexpr std::string_view LogServer = "Server";
inline constexpr std::string_view LogTieInReceiver = "TieInReceiver";
inline constexpr std::string_view LogAnalytics = "Analytics";
inline constexpr std::string_view LogBootStrap = "BootStrap";

void Log(std::string_view message, std::string_view group = LogDefault);
void LogWarning(std::string_view message, std::string_view group = LogDefault);
void LogError(std::string_view message, std::string_view group = LogDefault);

// Whether messages of that group are printed now: for those that are costly to put together.
bool isLogged(std::string_view group);
bool IsLogGroupActive(std::string_view group);

} // namespace Helpers
