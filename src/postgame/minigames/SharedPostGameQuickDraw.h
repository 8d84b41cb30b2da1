#pragma once

#include "engine/object/Component.h"

// The shooting after a game that had enough quick draws.
// Stand-in: it never opens.
class SharedPostGameQuickDraw : public engine::Component {
public:
    bool tutorialShotReady = false;
    void tutorialOver() {}
};
