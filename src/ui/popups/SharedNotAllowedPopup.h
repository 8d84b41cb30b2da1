#pragma once

#include "engine/draw/CanvasGroup.h"

#include <glm/vec3.hpp>

// The mark that appears for a while over something that can't be played.
class SharedNotAllowedPopup : public engine::Component {
    REGISTERED;

public:
    // At a point of the screen. It stays for the duration, and 0.3 seconds to come and go; then the callback runs.
    static engine::Ref<SharedNotAllowedPopup> Make(glm::vec3 position, float duration,
                                                   std::function<void()> callback = nullptr);

private:
    engine::Ref<engine::CanvasGroup> _canvasGroup;
};
