/*
 * Declares a token that speaks for the price of a chance drop group, named by the group cell of
 * its data. It can be asked about that price but refuses to be changed, compared or written out.
 */
#pragma once

#include "data/MarrowenMLLeaf.h"

// Stands for what a group of chance drops costs.
class MarrowenMLLeafChanceDrop final : public MarrowenMLLeaf {
public:
    MarrowenMLLeafChanceDrop(const engine::ValueMap &data, const Scope &scope) : MarrowenMLLeaf(data, scope) {}

    bool canAfford() override;
    double progress() override;

    void merge(const ML &) override { refuse("merge"); }
    bool isSimilarTo(const ML &) override { refuse("isSimilarTo"); }
    engine::Value asArray() override { refuse("asArray"); }
    void multiplyBy(float) override { refuse("multiplyBy"); }
    void setRounding(Rounding) override { refuse("setRounding"); }

private:
    double ofCost(const std::function<double(MarrowenML &)> &question) const; // 0 for an unknown group
};
