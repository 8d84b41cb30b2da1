/*
 * A token that leaves its work to a group of alternatives: affordability, progress, charging and
 * paying are all asked of the group.
 */
#pragma once

#include "data/markup/MarrowenMLExpressionOr.h"
#include "data/markup/tokens/MarrowenMLLeaf.h"

// A choice within an expression. Without alternatives it is never affordable.
class MarrowenMLExpression final : public MarrowenMLLeaf {
public:
    MarrowenMLExpression(const engine::ValueMap &data, const Scope &scope);

    const std::shared_ptr<MarrowenMLExpressionOr> &node() const { return _node; }

    bool canAfford() override { return _node && _node->canAfford(); }
    double progress() override { return _node ? _node->progress() : 0; }
    void charge() override;
    void pay() override;

private:
    // Null unless the operator is "or" and `ml` is a list.
    std::shared_ptr<MarrowenMLExpressionOr> _node;
};
