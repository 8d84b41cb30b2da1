#pragma once

#include <functional>

// Keeps the tournaments as the game server has them. There are none so far.
class TournamentSync {
public:
    static void BootStrap(const std::function<void()> &callback) { callback(); }
};
