#pragma once

#include "engine/object/SceneObject.h"

class PolishingTextTween;

namespace engine {
class CanvasGroup;
class Image;
class Material;
class Text;
} // namespace engine

// A value that rises from a place on the screen, such as "+5" beside a coin.
class SharedQuickPopUp : public engine::Component {
    REGISTERED;

public:
    enum class ColoredText { Red, Green };
    using Callback = std::function<void()>;

    // It rises by `yOffset` while it grows to `scale`; with `kill` it then fades and goes. Then the callback runs.
    // Text and picture may be empty. Without a parent it lies in front of everything, and the offset is in pixels.
    static engine::Ref<SharedQuickPopUp> Make(glm::vec3 position, float yOffset, float duration, float scale, bool kill,
                                              std::string_view displayText, std::string_view displayImagePath = {},
                                              ColoredText textColor = ColoredText::Green, Callback callback = nullptr,
                                              const engine::Ref<engine::SceneObject> &parent = nullptr);

    // Counts from one whole number to the other.
    void updateDisplayValue(std::string_view startValue, std::string_view endValue, Callback callback = nullptr);

private:
    void show(std::string_view text, std::string_view imagePath, ColoredText colour);

    engine::Ref<engine::Image> _displayImage;
    engine::Ref<engine::Text> _displayText;
    engine::Ref<engine::CanvasGroup> _canvasGroup;
    engine::Ref<PolishingTextTween> _xpTween;
    std::vector<engine::Ref<engine::Material>> _Mats; // by `ColoredText`
};
