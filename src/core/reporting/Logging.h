#pragma once

#include "engine/value/ValueMap.h"

#include <string_view>
#include <vector>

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
inline void LogLongString(std::string_view text) {
    Log(text); // which cuts all long messages
}

// With values in place of "{0}", "{1}" and so on.
void LogFormat(std::string_view format, const std::vector<engine::Value> &args, std::string_view group = LogDefault);
void LogWarningFormat(std::string_view format, const std::vector<engine::Value> &args,
                      std::string_view group = LogDefault);
void LogErrorFormat(std::string_view format, const std::vector<engine::Value> &args,
                    std::string_view group = LogDefault);

// Says so when a value is none.
bool NullCheck(const engine::Value &value, std::string_view name);
void Dump(const engine::ValueMap &map);

// Whether messages of that group are printed now: for those that are costly to put together.
bool isLogged(std::string_view group);
bool IsLogGroupActive(std::string_view group);

} // namespace Helpers
