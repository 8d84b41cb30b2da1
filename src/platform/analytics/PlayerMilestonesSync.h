#pragma once

#include "engine/object/Component.h"

// Walks the rows of "player_milestones" in the order of their ids. When the player meets the next one's "ml", it tells
// the social network, the attribution service and the server, whose answer moves the personal "player_milestone" on.
// The first one to start begins this for the whole process. It stands on the lobby's context.
class PlayerMilestonesSync : public engine::Component {
    REGISTERED;

public:
    void started() override;
};
