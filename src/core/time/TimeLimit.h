#pragma once

#include "engine/object/Waiting.h"

#include <functional>

// For what the game waits for from outside itself, but not for ever: a phone's service may never answer. Of the
// function that is returned only the first call counts. When it hasn't come after that many seconds, `limit` runs in
// its place.
inline std::function<void()> withTimeLimit(float seconds, std::function<void()> goOn, std::function<void()> limit) {
    return [goOn = std::move(goOn), delay = engine::after(seconds, engine::nobody, std::move(limit))]() mutable {
        if (!delay.isPending())
            return;
        delay.cancel();
        goOn();
    };
}
inline std::function<void()> withTimeLimit(float seconds, std::function<void()> goOn) {
    return withTimeLimit(seconds, goOn, goOn);
}
