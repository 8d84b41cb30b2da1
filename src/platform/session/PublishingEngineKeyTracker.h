#pragma once

#include <functional>

// Tells the game server under which keys the social network and the push service know the player. Constructing one
// sends them; the callback, which may be null, runs with the answer.
class PublishingEngineKeyTracker {
public:
    explicit PublishingEngineKeyTracker(std::function<void()> callback);
};
