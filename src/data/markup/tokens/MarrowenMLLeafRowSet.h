#pragma once

#include "data/markup/tokens/MarrowenMLLeaf.h"

class MarrowenRowSet;

// A figure over several rows of the player: how many there are, or the sum, the maximum or the number of different
// values of a column.
class MarrowenMLLeafRowSet final : public MarrowenMLLeaf {
public:
    MarrowenMLLeafRowSet(const engine::ValueMap &data, const Scope &scope) : MarrowenMLLeaf(data, scope) {}

    double progress() override;
    void addEventListeners() override;
    void removeEventListeners() override { _watched.clear(); }

private:
    std::shared_ptr<MarrowenRowSet> rowSet();

    std::vector<engine::Subscription> _watched;
};
