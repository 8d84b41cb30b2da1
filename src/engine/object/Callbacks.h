#pragma once

#include <functional>

// Callbacks made of others, for what can end in several places. Each of the others may be none.
namespace engine {

// Works with its first call alone; by itself after `latest` seconds of game time, unless they are 0.
std::function<void()> once(std::function<void()> action, float latest = 0);

// Works with the last of so many calls; at once when there is nothing to wait for.
std::function<void()> afterAll(int calls, std::function<void()> action);

// The second runs whatever becomes of the first.
std::function<void()> inTurn(std::function<void()> first, std::function<void()> second);

} // namespace engine
