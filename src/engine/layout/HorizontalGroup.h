#pragma once

#include "engine/layout/LineGroup.h"

namespace engine {

// Places the children of its object in a row from left to right.
class HorizontalGroup : public LineGroup {
    REGISTERED;

public:
    HorizontalGroup() : LineGroup(Axis::Horizontal) {}
};

} // namespace engine
