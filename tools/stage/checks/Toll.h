#pragma once

#include <cstddef>
#include <string_view>
#include <vector>

class Driver;

namespace stage {

// What the lines of a script cost a player's device: the frames that came late, and the most memory that the pictures
// of a screen took. For the option --slow.
class Toll {
public:
    // From now on a frame that keeps the processor busy for longer than that counts as late.
    void watch(Driver &driver, double milliseconds);
    // Prints what has come together since the last line.
    void tell(std::string_view line);

private:
    int _frame = 0; // since the last line
    std::vector<std::pair<int, double>> _late;
    std::size_t _pictures = 0; // bytes of the fullest screen since the last line
    std::size_t _mostPictures = 0;
};

} // namespace stage
