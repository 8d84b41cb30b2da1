#pragma once

#include "ui/lists/MonoChicklet.h"

// One prize's stretch of the bar of `SharedPostGameQuickDraw`, with the mark at its end.
class ChickletQuickDrawNotch : public MonoChicklet {
    REGISTERED;

public:
    void hideNotch() { _notch->setActive(false); }

private:
    Object _notch;
};
