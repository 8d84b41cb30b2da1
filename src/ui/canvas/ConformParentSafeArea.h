#pragma once

#include "engine/object/Component.h"

// Brings an element whose parent reaches to the screen's left edge back into the safe area.
class ConformParentSafeArea : public engine::Component {
    REGISTERED;

public:
    void conformToSafeArea();

    void started() override;

private:
    bool _fixHorizontal = false;
    int _shift = 0; // how far it was moved so far
};
