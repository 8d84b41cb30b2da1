#pragma once

#include "engine/draw/Graphic.h"

namespace engine {

// Takes taps and draws nothing.
class HitArea : public Graphic {
    REGISTERED;

public:
    // How far from the pivot it takes taps: 1 is its rectangle, 2 twice as far in all directions.
    float reach() const { return _reach; }
    void setReach(float reach) { _reach = reach; }

protected:
    void fill(Mesh &, const Rect &) override {}

private:
    float _reach = 1;
};

} // namespace engine
