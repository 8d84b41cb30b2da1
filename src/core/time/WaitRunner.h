#pragma once

#include "engine/object/Component.h"

// Runs routines for code that has no component of its own: `WaitRunner::Make()->run(…)`. They end with the scene.
class WaitRunner : public engine::Component {
    REGISTERED;

public:
    // The one that all share.
    static engine::Ref<WaitRunner> Make();
};
