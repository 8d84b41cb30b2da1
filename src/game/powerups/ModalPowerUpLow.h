#pragma once

#include <functional>

// Tells before a game which power-ups have run low. The callback runs when the player leaves it.
// Stand-in: there is no dialog, and the callback runs at once.
class ModalPowerUpLow {
public:
    static void Make(const std::function<void()> &callback) { callback(); }
};
