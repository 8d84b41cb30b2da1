#pragma once

#include "data/markup/MarrowenML.h"
#include "engine/object/Component.h"

// Shows a price or a reward.
// Stand-in: only what receivers call; it shows nothing.
class MLDisplay : public engine::Component {
    REGISTERED;

public:
    void show(const MarrowenML::ML & /*payout*/, bool /*clearChildren*/) {}
};
