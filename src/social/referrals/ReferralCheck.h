#pragma once

#include <functional>

// Finds out who brought a new player.
// Stand-in: it checks nothing.
class ReferralCheck {
public:
    static void Run(const std::function<void()> &callback) { callback(); }
};
