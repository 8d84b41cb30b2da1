#pragma once

#include <functional>

// Keeps the rewards for coming back as the game server has them. There are none so far.
class LoginRewardGroupsSync {
public:
    static void Sync(const std::function<void()> &callback) { callback(); }
};
