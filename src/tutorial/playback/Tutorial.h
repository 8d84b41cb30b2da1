#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

// Steps that teach the player something.
// Stand-in: there are no tutorials, so none is ever available.
class Tutorial {
public:
    using Completion = std::function<void(bool result)>;

    void play(const Completion &onComplete = nullptr, bool /*logStart*/ = true) {
        if (onComplete)
            onComplete(false);
    }
};

namespace Helpers {

inline bool TutorialAvailable(std::string_view /*keyName*/, std::string_view /*assetName*/) {
    return false;
}
inline std::shared_ptr<Tutorial> TutorialCreate(std::string_view /*name*/, int /*variant*/, bool /*autoCreatePath*/) {
    return std::make_shared<Tutorial>();
}

} // namespace Helpers

namespace PWUtils {

inline std::string GetTutorialAssetName(std::string_view /*tutorialKey*/) {
    return {};
}

// Plays the tutorial with that key. Ask `Helpers::TutorialAvailable(key, "")` first.
inline void PlayTutorial(std::string_view key, const Tutorial::Completion &onComplete = nullptr) {
    Helpers::TutorialCreate(GetTutorialAssetName(key), -1, true)->play(onComplete);
}

} // namespace PWUtils
