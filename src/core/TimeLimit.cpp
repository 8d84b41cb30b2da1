/*
 * Lets a call race against a delay, so that one of two functions goes on.
 */
#include "core/TimeLimit.h"

#include "engine/object/Waiting.h"

using namespace engine;

std::function<void()> withTimeLimit(float seconds, std::function<void()> goOn, std::function<void()> limit) {
    // The delay starts here, when the function is made, not when it is first called.
    return [goOn = std::move(goOn), delay = after(seconds, nobody, std::move(limit))]() mutable {
        if (!delay.isPending())
            return;
        delay.cancel();
        goOn();
    };
}
