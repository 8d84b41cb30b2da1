#pragma once

#include "engine/motion/Sequence.h"
#include "engine/object/SceneObject.h"

// A panel with a line of text that slides in over the foot of the screen while the game waits for the player, and
// takes the taps there.
class SharedBlockingText : public engine::Component {
    REGISTERED;

public:
    using Callback = std::function<void()>;

    // Not yet shown. Each callback runs once at most.
    static engine::Ref<SharedBlockingText> Make(std::string_view text, Callback onHidden = nullptr,
                                                Callback onShown = nullptr);

    void show();
    void hide(); // from wherever it is; then it is destroyed

private:
    using Object = engine::Ref<engine::SceneObject>;

    engine::Sequence &slide(const Object &panelMarker, const Object &textMarker, float seconds);

    Object _blockingTransform;
    Object _textTransform;
    // Siblings of the two above, which mark where those slide to.
    Object _blockingHidden, _blockingVisible;
    Object _textHidden, _textVisible;
    float _showTime = 0.5f;
    float _hideTime = 0.5f;

    Callback _onHidden;
    Callback _onShown;
    engine::Sequence _slide;
};
