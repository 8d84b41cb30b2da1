#pragma once

#include <string>
#include <string_view>

// Names of things that happened, which wait for the next command to take them to the server.
class StatsLog {
public:
    static void Log(std::string_view statName); // only those that the server wants
    static bool HasPendingStats();
    static std::string PopEvents(); // the JSON list of all that wait
};
