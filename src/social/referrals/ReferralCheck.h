#pragma once

#include <functional>

// Tells the server, at a player's first start, who brought that player: on the web the launch parameter "ref" says so.
class ReferralCheck {
public:
    static void Run(const std::function<void()> &callback);
};
