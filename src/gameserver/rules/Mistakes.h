#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace gameserver {

// What is wrong in the tables. They are read to the end whatever stands in them, so that designers hear of everything
// at once, as "file:line: what is wrong".
class Mistakes {
public:
    // The place is "file:line", or just the file.
    void add(std::string_view place, std::string_view reason);
    const std::vector<std::string> &all() const { return _all; }

    // Throws std::runtime_error with a line for each.
    void throwIfAny() const;

private:
    std::vector<std::string> _all;
};

} // namespace gameserver
