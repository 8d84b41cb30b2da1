#pragma once

#include "data/markup/tokens/MarrowenMLLeaf.h"

// A number that the program computes: a static method, without arguments, that a class "MMLMethods" registers. Unknown
// ones are 0 and never affordable.
class MarrowenMLLeafMethod final : public MarrowenMLLeaf {
public:
    MarrowenMLLeafMethod(const engine::ValueMap &data, const Scope &scope) : MarrowenMLLeaf(data, scope) {}

    bool canAfford() override;
    double progress() override { return result().value_or(0); }

private:
    std::optional<double> result() const;
};
