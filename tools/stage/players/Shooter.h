#pragma once

#include "engine/object/Ref.h"

class Driver;
class SharedQuickDrawMovingTarget;

namespace stage {

// Fires in the shooting gallery after a game, as each target comes into the sight.
class Shooter {
public:
    explicit Shooter(Driver &driver) : _driver(driver) {}

    // Waits for the next target, and fires when it has so far to the middle. Says false when none comes in time.
    bool shoot(float offCentre, double seconds);

private:
    Driver &_driver;
    engine::Ref<SharedQuickDrawMovingTarget> _last; // it stays in the sight for a moment
};

} // namespace stage
