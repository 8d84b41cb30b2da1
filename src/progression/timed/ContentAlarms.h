#pragma once

#include "engine/object/Component.h"

// Tells the game server which conditions of the table "content_alarms" the player meets, such as being near the last
// level: when it starts, at most once an hour, and never for the staff. On the lobby's context.
class ContentAlarms : public engine::Component {
    REGISTERED;

public:
    void started() override;
};
