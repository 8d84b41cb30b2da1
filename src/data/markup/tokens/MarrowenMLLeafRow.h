/*
 * Describes a granted row as a token that can be afforded at any time.
 */
#pragma once

#include "data/markup/tokens/MarrowenMLLeaf.h"
#include "data/rows/Reading.h"

// A whole row that the server grants as an item.
class MarrowenMLLeafRow final : public MarrowenMLLeaf {
public:
    MarrowenMLLeafRow(const engine::ValueMap &data, const Scope &scope) : MarrowenMLLeaf(data, scope) {}

    bool canAfford() override { return true; }
    double progress() override { return 1; }
    // A missing amount means one, an unreadable one 0. The scope's multiplier and rounding play no
    // part.
    double target() override {
        const engine::Value *amount = data().find("amount");
        return amount ? reading::number(*amount).value_or(0) : 1;
    }
};
