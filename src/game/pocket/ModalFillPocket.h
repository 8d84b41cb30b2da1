#pragma once

#include <functional>

// Offers to refill the empty pockets before a game. The callback runs when it closes.
// Stand-in: there is no dialog, and the callback runs at once.
class ModalFillPocket {
public:
    static void Make(const std::function<void()> &callback) { callback(); }
};
