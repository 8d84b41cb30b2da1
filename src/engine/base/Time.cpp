/*
 * Keeps the game's times in one state. Frame and play times change when a frame begins, so they
 * are the same throughout it, whereas `sinceStart` and `utc` ask the clock at each call.
 * `measureFrame` yields the real gap, and `beginFrame` adds a given length to the sums.
 */
#include "engine/base/Time.h"

#include "engine/base/Static.h"

#include <algorithm>
#include <chrono>
#include <utility>

namespace engine {

namespace {

class SystemClock final : public Clock {
public:
    double seconds() override {
        using namespace std::chrono;
        return duration<double>(steady_clock::now().time_since_epoch()).count();
    }
    double utc() override {
        using namespace std::chrono;
        return duration<double>(system_clock::now().time_since_epoch()).count();
    }
};

SystemClock systemClock;

struct State {
    Clock *clock = &systemClock;
    // Members are initialised in the order of declaration: `clock` must stand before this one, and
    // this one before `lastFrame`.
    double began = clock->seconds();
    double lastFrame = began;
    double game = 0;
    double unscaled = 0;
    float frame = 0;
    float unscaledFrame = 0;
    float scale = 1;
    std::uint64_t frames = 0;
};
Static<State> state;

constexpr double longestFrame = 1.0 / 3;

} // namespace

double Time::game() {
    return state->game;
}
float Time::frame() {
    return state->frame;
}
double Time::unscaled() {
    return state->unscaled;
}
float Time::unscaledFrame() {
    return state->unscaledFrame;
}
double Time::sinceStart() {
    return state->clock->seconds() - state->began;
}
double Time::utc() {
    return state->clock->utc();
}
std::uint64_t Time::frames() {
    return state->frames;
}
float Time::scale() {
    return state->scale;
}
void Time::setScale(float scale) {
    // A negative scale becomes 0, so that game time can't run backwards.
    state->scale = std::max(scale, 0.0f);
}

void Time::setClock(Clock *clock) {
    state->clock = clock ? clock : &systemClock;
    // Another clock counts from another moment. Without new marks, the next gap would be the
    // difference between two unrelated clocks.
    state->began = state->lastFrame = state->clock->seconds();
}

// At a scale of 0.5, a frame of 0.02 seconds adds 0.02 to the unscaled time and 0.01 to the
// game's.
void Time::beginFrame(double seconds) {
    state->unscaledFrame = float(seconds);
    state->frame = float(seconds * state->scale);
    state->unscaled += seconds;
    state->game += seconds * state->scale;
    ++state->frames;
}

double Time::measureFrame() {
    const double now = state->clock->seconds();
    // The mark moves to now even when the gap is cut, so the rest is dropped and not caught up in
    // later frames.
    return std::min(now - std::exchange(state->lastFrame, now), longestFrame);
}

} // namespace engine
