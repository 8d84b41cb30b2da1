#pragma once

#include <functional>

// What the game waits for from outside itself, but not for ever: a service of the phone may never answer. The returned
// function goes on when it is first called; the limit does so when that many seconds have passed without a call.
std::function<void()> withTimeLimit(float seconds, std::function<void()> goOn, std::function<void()> limit);
inline std::function<void()> withTimeLimit(float seconds, std::function<void()> goOn) {
    return withTimeLimit(seconds, goOn, goOn);
}
