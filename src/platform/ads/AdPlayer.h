#pragma once

#include "engine/base/Event.h"
#include "engine/base/Static.h"

// Advertisements that players may watch for a reward.
// Stand-in: it is ready at once, and has none.
class AdPlayer {
public:
    static void Initialize() { OnLoaded().raise(); }
    // The service is ready, or has found out that there are no advertisements here.
    static engine::Event<> &OnLoaded() {
        static engine::Static<engine::Event<>> onLoaded;
        return *onLoaded;
    }
};
