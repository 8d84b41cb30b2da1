#pragma once

#include "engine/object/Component.h"
#include "engine/object/Waiting.h"

// Keeps taps off what has changed by itself: for a moment a finger may still be on its way to what was there before.
// The taps go through to what lies behind, so that a list can be dragged meanwhile.
//
//     TapPause::On(_tray->cellParent());
class TapPause : public engine::Component {
    REGISTERED;

public:
    static constexpr float surprise = 0.5f, costly = 0.9f; // seconds: in a list, and where a tap spends something

    // Takes the place of a pause that is under way; with 0 seconds it ends.
    static void On(engine::SceneObject &changed, float seconds = surprise);

private:
    engine::Delay _end;
};
