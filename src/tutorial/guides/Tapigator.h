#pragma once

// The step of a tutorial that guides the player's tap.
// Stand-in: none ever runs.
class Tapigator {
public:
    static bool Tapigating() { return false; }
};
