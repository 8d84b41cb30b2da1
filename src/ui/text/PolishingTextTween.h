#pragma once

#include "engine/object/Component.h"

// A number that counts to its new value.
// Stand-in: only what receivers call; it shows nothing.
class PolishingTextTween : public engine::Component {
    REGISTERED;

public:
    void setValue(double /*d*/) {}
};
