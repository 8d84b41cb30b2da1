#pragma once

#include <set>
#include <string>
#include <string_view>

namespace stage {

// The names that the scene's objects have had so far, hidden ones too. They tell what has left from what is misspelt.
class KnownNames {
public:
    // Adds those of the present scene.
    void learn();
    // Throws a Failure when one of the path's names is unknown.
    void require(std::string_view path) const;

private:
    std::set<std::string, std::less<>> _names;
};

} // namespace stage
