/*
 * Builds callbacks out of others; the copies of a callback from once or afterAll share one heap
 * state, so a call through whichever copy counts for them all.
 */
#include "engine/object/Callbacks.h"

#include "engine/base/Log.h"
#include "engine/object/Waiting.h"

namespace engine {

std::function<void()> once(std::function<void()> action, float latest) {
    const auto left = std::make_shared<std::function<void()>>(std::move(action));
    // The action is taken out before it runs, so that a call from within it, or the timer's later
    // one, finds nothing.
    const auto run = [left] {
        if (const auto now = std::exchange(*left, nullptr))
            now();
    };
    if (latest > 0)
        after(latest, nobody, run);
    return run;
}

std::function<void()> afterAll(int calls, std::function<void()> action) {
    const std::function<void()> last = once(std::move(action));
    if (calls <= 0)
        last();
    return [last, left = std::make_shared<int>(calls)] {
        if (--*left == 0)
            last();
    };
}

std::function<void()> inTurn(std::function<void()> first, std::function<void()> second) {
    return [first = std::move(first), second = std::move(second)] {
        if (first)
            guarded(first);
        if (second)
            second();
    };
}

} // namespace engine
