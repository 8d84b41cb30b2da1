#include "core/time/TickingTimer.h"

#include "engine/base/Log.h"
#include "engine/object/Waiting.h"

using namespace engine;

std::shared_ptr<TickingTimer> TickingTimer::Make(Owner owner, float duration, std::function<void()> tick, int repeats,
                                                 std::function<void()> complete) {
    const std::shared_ptr<TickingTimer> timer(
        new TickingTimer(std::move(owner), duration, std::move(tick), repeats, std::move(complete)));
    timer->_state = State::Ticking;
    timer->schedule();
    return timer;
}

TickingTimer::TickingTimer(Owner owner, float duration, std::function<void()> tick, int repeats,
                           std::function<void()> complete)
    : _owner(std::move(owner)),
      _duration(duration),
      _tick(std::move(tick)),
      _repeats(repeats),
      _complete(std::move(complete)) {}

void TickingTimer::schedule() {
    after(_duration, _owner, [timer = shared_from_this()] { timer->step(); });
}

void TickingTimer::step() {
    if (_state != State::Ticking)
        return;
    if (_timerOn) {
        ++_repeatsCounter;
        // A tick that fails must not end the countdown.
        if (_tick)
            guarded(_tick);
        if (_repeatsCounter == _repeats) {
            if (_complete)
                guarded(_complete);
            dispose();
            return;
        }
    }
    schedule();
}
