#pragma once

#include "engine/object/Component.h"
#include "engine/object/Waiting.h"

// Keeps taps off what has changed by itself: for half a second a finger may still be on its way to what was there
// before. The taps go through to what lies behind, so that a list can be dragged meanwhile.
//
//     TapPause::On(_tray->cellParent());
class TapPause : public engine::Component {
    REGISTERED;

public:
    static void On(engine::SceneObject &changed);

private:
    engine::Delay _end;
};
