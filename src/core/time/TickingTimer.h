#pragma once

#include "engine/base/Owner.h"

#include <functional>
#include <memory>

// A countdown in game time: ticks again and again, or so many times and then completes. It keeps itself alive until it
// completes, is disposed, or its owner has gone.
class TickingTimer : public std::enable_shared_from_this<TickingTimer> {
public:
    enum class State { Initializer, Ticking, Disposed };

    // The first tick comes after that many seconds. With 0 repeats it never completes.
    static std::shared_ptr<TickingTimer> Make(engine::Owner owner, float duration, std::function<void()> tick,
                                              int repeats = 0, std::function<void()> complete = nullptr);

    // What falls into a pause is skipped, not made up for.
    void pause() { _timerOn = false; }
    void unpause() { _timerOn = true; }
    void dispose() { _state = State::Disposed; }

private:
    TickingTimer(std::function<void()> tick, int repeats, std::function<void()> complete);

    void step();

    std::function<void()> _tick;
    int _repeats;
    std::function<void()> _complete;
    int _repeatsCounter = 0;
    bool _timerOn = true;
    State _state = State::Initializer;
};
