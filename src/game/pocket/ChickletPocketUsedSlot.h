#pragma once

#include "ui/lists/MonoChicklet.h"

// One of the lights on the power-up panel that count towards the pocket boost.
// Stand-in: it never lights.
class ChickletPocketUsedSlot : public MonoChicklet {
    REGISTERED;

public:
    void setToggleActive(bool) {}
};
