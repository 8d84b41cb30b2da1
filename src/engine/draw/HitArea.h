#pragma once

#include "engine/draw/Graphic.h"

namespace engine {

// Takes taps and draws nothing.
class HitArea : public Graphic {
    REGISTERED;

protected:
    void fill(Mesh &, const Rect &) override {}
};

} // namespace engine
