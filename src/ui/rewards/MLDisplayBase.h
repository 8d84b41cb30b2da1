#pragma once

#include "data/markup/MarrowenML.h"
#include "engine/object/Component.h"

// What can show a price or a reward: an `MLDisplay`, or an `MLDisplayFiller` with several of them.
class MLDisplayBase : public engine::Component {
    REGISTERED;

public:
    // In place of what it showed before.
    virtual void fillDisplay(const MarrowenML::ML & /*ml*/) {}

protected:
    friend class MLDisplaySelector;

    // A bound value as an expression: itself if it is one, or else made from its text.
    static MarrowenML::ML expressionOf(const engine::Value &data);
};
