#pragma once

#include "data/markup/tokens/MarrowenMLLeafCondition.h"

// Stands for what a group of chance drops costs.
class MarrowenMLLeafChanceDrop final : public MarrowenMLLeafCondition {
public:
    MarrowenMLLeafChanceDrop(const engine::ValueMap &data, const Scope &scope) : MarrowenMLLeafCondition(data, scope) {}

    bool canAfford() override;
    double progress() override;

    bool isSimilarTo(const ML &) override { refuse("isSimilarTo"); }

private:
    double ofCost(const std::function<double(MarrowenML &)> &question) const; // 0 for an unknown group
};
