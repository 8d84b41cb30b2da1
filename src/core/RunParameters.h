#pragma once

#include <string>
#include <string_view>

// What the game was started with: the link or the notification that opened it.
class RunParameters {
public:
    // Empty when there is no such parameter.
    static std::string LaunchParam(std::string_view) { return {}; }
};
