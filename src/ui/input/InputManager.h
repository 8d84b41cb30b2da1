#pragma once

#include "engine/object/Component.h"

// Tells of the back key, and of the game going to the background and coming back. One stands on the scene's root.
class InputManager : public engine::Component {
    REGISTERED;

public:
    static engine::Event<> &InputEscapeEvent();      // on Android only
    static engine::Event<> &InputApplicationPause(); // a pause begins or ends while the game has no focus
    static engine::Event<> &InputApplicationFocus(); // the focus comes or goes while the game is paused
    // The back key does nothing as long as that component is active.
    static void IgnoreBackKeyWhileActive(const engine::Ref<engine::Component> &component);

    void update() override;
    void applicationFocused(bool focus) override;
    void applicationPaused(bool pause) override;

private:
    bool _focus = false;
    bool _pause = false;
};
