#pragma once

#include "data/markup/MarrowenMLExpressionBase.h"

// Alternatives of which one is enough. The first that the player can afford is charged, the first of all is paid.
class MarrowenMLExpressionOr final : public MarrowenMLExpressionBase {
public:
    using MarrowenMLExpressionBase::MarrowenMLExpressionBase;

    bool canAfford() override { return firstAffordable() != nullptr; }
    void charge() override;
    void pay() override;

private:
    ML firstAffordable() const;
};
