#pragma once

#include "engine/object/Component.h"

// Counts the pocket cards used in one game, and starts the pocket power; a component of the play context.
// Stand-in: it counts nothing.
class PocketBoostManager : public engine::Component {
    REGISTERED;

public:
    void init() {}
};
