#pragma once

#include "engine/object/Component.h"

// Asks now and then whether the player enjoys the game. It stands on the lobby's context.
// Stand-in: it never asks.
class RatingGet : public engine::Component {
    REGISTERED;

public:
    void run(const std::function<void()> &callback) { callback(); }
};
