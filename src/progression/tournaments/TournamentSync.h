#pragma once

#include <functional>

// Keeps the tournaments as the game server has them.
// Stand-in: it asks for nothing, and there are none.
class TournamentSync {
public:
    static void BootStrap(const std::function<void()> &callback) { callback(); }
};
