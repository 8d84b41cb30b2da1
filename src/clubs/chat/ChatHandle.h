#pragma once

#include "engine/draw/CanvasGroup.h"

// The button that slides the chat in and out. It lies in front of everything, but only the lobby has room for it: over
// cards, a page or a dialog it draws back into the screen's margin, and over a dialog's shade it fades as well.
class ChatHandle : public engine::Component {
    REGISTERED;

public:
    void lateUpdate() override;

private:
    engine::Ref<engine::CanvasGroup> _group;
    glm::vec2 _wholeSize{0};
    glm::vec2 _slimSize{0};
    bool _isSlim = false;
    bool _isFaded = false;
};
