#pragma once

#include "engine/object/Component.h"
#include "engine/object/Waiting.h"

#include <optional>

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
    // For a button that costs something from now on, while the player may be tapping it in a row: it is off, and looks
    // so, until the finger has rested for a moment.
    static void UntilRest(engine::SceneObject &button);

    void lateUpdate() override;

private:
    engine::Delay _end;
    std::optional<double> _restsUntil; // in game time; empty while it isn't off
};
