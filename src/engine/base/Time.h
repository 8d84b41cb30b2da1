#pragma once

#include <cstdint>
#include <string>

namespace engine {

// Where time comes from. The process has one clock; tests put a SteppedClock in its place.
class Clock {
public:
    virtual ~Clock() = default;
    virtual double seconds() = 0; // since some fixed moment, never going back
    virtual double utc() = 0;     // since 1970-01-01 00:00:00 UTC, as the device has it
};

// A clock that stands still until it is told to go on.
class SteppedClock final : public Clock {
public:
    explicit SteppedClock(double utc = 1'800'000'000) : _utc(utc) {}
    double seconds() override { return _seconds; }
    double utc() override { return _utc; }
    void step(double seconds) {
        _seconds += seconds;
        _utc += seconds;
    }
    // The player changes the device's clock.
    void setUtc(double utc) { _utc = utc; }

private:
    double _seconds = 0;
    double _utc;
};

// All times that the game may ask for. Game time is scaled and stands still within a frame.
namespace Time {

double game();          // scaled seconds of play
float frame();          // scaled length of this frame
double unscaled();      // seconds of play without the scale
float unscaledFrame();  // length of this frame without the scale
double sinceStart();    // real seconds since the process began, going on within a frame
double utc();           // the device's clock, with fractions
std::uint64_t frames(); // how many frames have begun

float scale();
void setScale(float scale); // 0 stops the game's time

// The clock stays the caller's; none brings the system's back.
void setClock(Clock *clock);

// Called by the frame loop alone: a frame begins and lasts that long.
void beginFrame(double seconds);
// The real time since the frame before. A long gap, after the phone slept, counts as a third of a second.
double measureFrame();

} // namespace Time
} // namespace engine
