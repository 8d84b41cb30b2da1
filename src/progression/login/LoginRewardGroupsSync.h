#pragma once

#include <functional>

// Keeps the rewards for coming back as the game server has them.
// Stand-in: it asks for nothing, and there are none.
class LoginRewardGroupsSync {
public:
    static void Sync(const std::function<void()> &callback) { callback(); }
};
