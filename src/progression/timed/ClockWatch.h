#pragma once

#include "engine/object/Component.h"

// Notices that the device's clock was put back while the game is open, and lets the game server know by a request: it
// answers with rows that no longer wait for what lay ahead. On the lobby's context.
class ClockWatch : public engine::Component {
    REGISTERED;

public:
    void update() override;

private:
    int _last = 0; // server time
};
