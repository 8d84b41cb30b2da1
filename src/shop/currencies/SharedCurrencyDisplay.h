#pragma once

#include "data/markup/MarrowenML.h"
#include "engine/object/Component.h"

// Shows how much the player has of a currency.
// Stand-in: only what receivers call; it shows nothing.
class SharedCurrencyDisplay : public engine::Component {
    REGISTERED;

public:
    void setMML(const MarrowenML::ML & /*source*/) {}
};
