#pragma once

#include "engine/base/Owner.h"

#include <functional>
#include <memory>

// Work that waits for a later frame or moment. It survives scene loads.
namespace engine {

// Runs in the second step of the next frame, in the order of asking. The one call that other threads may make too.
// A callback that throws ends that frame's turn; the others keep their place for the frame after.
void nextFrame(std::function<void()> callback);

// A callback that is due later. Letting it go changes nothing.
class Delay {
public:
    Delay() = default;
    void cancel();
    bool isPending() const;

private:
    friend Delay after(float, Owner, std::function<void()>);
    std::weak_ptr<bool> _wanted;
};

// Runs once after that many seconds of game time, always in a later frame; dropped when the owner is gone. Equal times
// run in the order of asking.
Delay after(float seconds, Owner owner, std::function<void()> callback);

namespace waiting {
// The steps of a frame, for the loop alone.
void runNextFrame();
void runDue();
} // namespace waiting

} // namespace engine
