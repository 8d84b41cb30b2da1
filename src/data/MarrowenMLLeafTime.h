#pragma once

#include "data/MarrowenMLLeaf.h"
#include "engine/object/Waiting.h"

// A condition on the server's clock. While it is watched, it looks again when its moment has come.
class MarrowenMLLeafTime final : public MarrowenMLLeaf {
public:
    MarrowenMLLeafTime(const engine::ValueMap &data, const Scope &scope) : MarrowenMLLeaf(data, scope) {}

    bool canAfford() override;
    double progress() override { return canAfford(); }
    void addEventListeners() override;
    void removeEventListeners() override;

    void merge(const ML &) override { refuse("merge"); }
    engine::Value asArray() override { refuse("asArray"); }
    void multiplyBy(float) override { refuse("multiplyBy"); }
    void setRounding(Rounding) override { refuse("setRounding"); }

private:
    double moment(std::string_view key) const;
    void lookAgain(double seconds);

    std::vector<engine::Delay> _listening;
};
