#pragma once

#include "data/markup/tokens/MarrowenMLLeafCondition.h"

// Something that opens a while after the moment that the expression's first variable names.
class MarrowenMLLeafTimeUnlock final : public MarrowenMLLeafCondition {
public:
    MarrowenMLLeafTimeUnlock(const engine::ValueMap &data, const Scope &scope) : MarrowenMLLeafCondition(data, scope) {}

    bool canAfford() override;
    double progress() override; // seconds that are left

private:
    std::optional<double> secondsLeft();
};
