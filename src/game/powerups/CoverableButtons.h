#pragma once

#include "engine/object/Component.h"

// Buttons over which something else to tap shows itself for a while, such as a prize to pick. Meanwhile they take no
// taps, nor for a moment afterwards: a finger may still be on its way to what has left. They need a `CanvasGroup`.
//
//     _uncover = lockFor(object(), panel->wildAndUndo());
class CoverableButtons : public engine::Component {
    REGISTERED;

public:
    // They nest.
    void lockUI();
    void unlockUI();

private:
    int _locks = 0;
};
