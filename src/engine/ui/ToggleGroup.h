#pragma once

#include "engine/object/Component.h"

namespace engine {

// Of the toggles that name this group, one at a time is on.
class ToggleGroup : public Component {
    REGISTERED;

public:
    // Whether a tap may also switch the last one off.
    bool allowsNone() const { return _allowsNone; }

private:
    bool _allowsNone = false;
};

} // namespace engine
