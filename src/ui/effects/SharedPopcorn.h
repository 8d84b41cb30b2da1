#pragma once

#include "engine/object/Component.h"

// A bubble with a player's face and name, in front of everything. Whoever makes it moves and destroys it.
class SharedPopcorn : public engine::Component {
    REGISTERED;

public:
    // Of a player about whom the game knows nothing it shows the one who plays.
    static engine::Ref<SharedPopcorn> Make(const std::string &userId);
};
