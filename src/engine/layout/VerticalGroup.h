#pragma once

#include "engine/layout/LineGroup.h"

namespace engine {

// Places the children of its object in a column from top to bottom.
class VerticalGroup : public LineGroup {
    REGISTERED;

public:
    VerticalGroup() : LineGroup(Axis::Vertical) {}
};

} // namespace engine
