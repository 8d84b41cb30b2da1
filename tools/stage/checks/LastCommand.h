#pragma once

#include <string>
#include <string_view>

namespace stage {

class Words;

// The command in which the system kills a game: one of that name, or the one of that number.
class LastCommand {
public:
    static LastCommand read(Words &words);

    bool isSet() const { return _number > 0; }
    // Ask once for each command that the game sends.
    bool isReached(std::string_view command);

private:
    std::string _name; // empty for any
    int _number = 0;   // so many are left; 0 when there is none
};

} // namespace stage
