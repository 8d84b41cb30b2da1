#pragma once

#include "data/MarrowenMLLeaf.h"

// Something that opens a while after the moment that the expression's first variable names.
class MarrowenMLLeafTimeUnlock final : public MarrowenMLLeaf {
public:
    MarrowenMLLeafTimeUnlock(const engine::ValueMap &data, const Scope &scope) : MarrowenMLLeaf(data, scope) {}

    bool canAfford() override;
    double progress() override; // seconds that are left

    void merge(const ML &) override { refuse("merge"); }
    engine::Value asArray() override { refuse("asArray"); }
    void multiplyBy(float) override { refuse("multiplyBy"); }
    void setRounding(Rounding) override { refuse("setRounding"); }

private:
    std::optional<std::int64_t> secondsLeft();
};
