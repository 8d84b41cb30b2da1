#pragma once

#include "engine/object/Component.h"

// Watches the rows of "player_conversions", the steps of a player that advertisers count, and claims each when its
// "req_ml" is met; the attribution service hears of those that the server grants. It begins once a process, after the
// pop-ups of a `MainQueue` beside it, and goes on whatever the screen. Each is granted at most once a process.
class PlayerConversionSync : public engine::Component {
    REGISTERED;

public:
    void created() override;
};
