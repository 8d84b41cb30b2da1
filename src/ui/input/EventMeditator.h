#pragma once

#include "engine/input/KeyEvent.h"
#include "engine/object/Component.h"

// Hands the back key and the Return key to the dialog in front, and to no other. A dialog whose input is paused gets
// neither. One stands on the scene's root.
class EventMeditator : public engine::Component, public engine::IKeyListener {
    REGISTERED;

public:
    // In between the back key does nothing.
    static void escapeSetPaused();
    static void escapeSetUnpaused();

    void created() override;
    void keyDown(const engine::KeyEvent &event) override;

private:
    void escapePressed();
};
