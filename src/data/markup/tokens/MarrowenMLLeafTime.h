#pragma once

#include "data/markup/tokens/MarrowenMLLeafCondition.h"
#include "engine/object/Waiting.h"

// A condition on the server's clock. While it is watched, it looks again when its moment has come.
class MarrowenMLLeafTime final : public MarrowenMLLeafCondition {
public:
    MarrowenMLLeafTime(const engine::ValueMap &data, const Scope &scope) : MarrowenMLLeafCondition(data, scope) {}

    bool canAfford() override;
    double progress() override { return canAfford(); }
    void addEventListeners() override;
    void removeEventListeners() override;

private:
    double moment(std::string_view key) const;
    void lookAgain(double seconds);

    std::vector<engine::Delay> _listening;
};
