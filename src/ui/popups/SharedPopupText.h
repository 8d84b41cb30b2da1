#pragma once

#include "engine/object/SceneObject.h"

// An announcement below the top bar, such as "Round 2", that swells, stays a moment and shrinks away. Its times
// stand in the table "animations".
class SharedPopupText : public engine::Component {
    REGISTERED;

public:
    // A negative duration is the usual one. `altText` is the look for a bonus. The callback runs at the end.
    static engine::Ref<SharedPopupText> Make(std::string_view text, std::function<void()> callback = nullptr,
                                             float duration = -1, bool altText = false, bool showBurst = false);

    void started() override;

private:
    engine::Ref<engine::SceneObject> _textObj;
    engine::Ref<engine::SceneObject> _altTextObj;
    engine::Ref<engine::SceneObject> _burst;

    float _duration = 0;
    std::function<void()> _callback;
};
