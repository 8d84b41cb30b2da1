#pragma once

#include <functional>

// Finds out who brought a new player. Nobody can so far.
class ReferralCheck {
public:
    static void Run(const std::function<void()> &callback) { callback(); }
};
