#pragma once

#include <functional>

// Tells the game server under which keys other services know the player.
// Stand-in: it tells nothing.
class PublishingEngineKeyTracker {
public:
    explicit PublishingEngineKeyTracker(const std::function<void()> &callback) { callback(); }
};
