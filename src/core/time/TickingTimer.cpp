/*
 * Wraps one repeating call of the engine, whose callback holds the timer and returns false once it
 * is disposed, which ends the repetition. A pause leaves that rhythm running and only makes the
 * steps do nothing.
 */
#include "core/time/TickingTimer.h"

#include "engine/base/Log.h"
#include "engine/object/Repeating.h"

using namespace engine;

std::shared_ptr<TickingTimer> TickingTimer::Make(Owner owner, float duration, std::function<void()> tick, int repeats,
                                                 std::function<void()> complete) {
    const std::shared_ptr<TickingTimer> timer(new TickingTimer(std::move(tick), repeats, std::move(complete)));
    timer->_state = State::Ticking;
    every(duration, std::move(owner), [timer] {
        timer->step();
        return timer->_state == State::Ticking;
    });
    return timer;
}

TickingTimer::TickingTimer(std::function<void()> tick, int repeats, std::function<void()> complete)
    : _tick(std::move(tick)), _repeats(repeats), _complete(std::move(complete)) {}

void TickingTimer::step() {
    if (_state != State::Ticking || !_timerOn)
        return;
    // Paused steps don't get here: with 3 repeats and one step skipped, it completes at the fourth
    // interval.
    ++_repeatsCounter;
    // A tick that fails must not end the countdown.
    if (_tick)
        guarded(_tick);
    if (_repeatsCounter == _repeats) {
        if (_complete)
            guarded(_complete);
        dispose();
    }
}
