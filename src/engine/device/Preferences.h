#pragma once

#include <string>
#include <string_view>

namespace engine {

// Small settings that this device keeps for the player: numbers and texts by name. A change is on the disk soon after.
// A value of another kind counts as missing, except that numbers are read as either kind.
class Preferences {
public:
    static bool has(std::string_view name);
    static int integer(std::string_view name, int otherwise = 0);
    static float number(std::string_view name, float otherwise = 0);
    static std::string text(std::string_view name, std::string_view otherwise = {});

    static void set(std::string_view name, int value);
    static void set(std::string_view name, float value);
    static void set(std::string_view name, std::string_view value);
    static void set(std::string_view name, const char *value) { set(name, std::string_view(value)); }
    static void remove(std::string_view name);

    // Writes what has changed now instead of soon.
    static void save();
};

} // namespace engine
