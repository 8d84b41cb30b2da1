#pragma once

#include "data/markup/tokens/MarrowenMLLeaf.h"

// A token that only says whether something holds. It is no amount of anything: adding it up, listing it as an item
// and scaling it are mistakes of whoever asks.
class MarrowenMLLeafCondition : public MarrowenMLLeaf {
public:
    void merge(const ML &) override { refuse("merge"); }
    engine::Value asArray() override { refuse("asArray"); }
    void multiplyBy(float) override { refuse("multiplyBy"); }
    void setRounding(Rounding) override { refuse("setRounding"); }

protected:
    using MarrowenMLLeaf::MarrowenMLLeaf;
};
