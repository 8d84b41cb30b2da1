#pragma once

#include <functional>
#include <string_view>

// Stand-in: none is ever available.
namespace Helpers {
inline bool TutorialAvailable(std::string_view, std::string_view) {
    return false;
}
} // namespace Helpers
namespace PWUtils {
inline void PlayTutorial(std::string_view, const std::function<void(bool)> & = nullptr) {}
} // namespace PWUtils
