/*
 * Declares an expression that offers a choice between tokens. The questions about price and
 * progress go to the tokens, while level, player, variables and event settings are answered from
 * the scope kept here.
 */
#pragma once

#include "data/MarrowenMLNode.h"

// Alternatives of which one is enough. The first that the player can afford is charged, the first of all is paid.
class MarrowenMLExpressionOr final : public MarrowenML {
public:
    MarrowenMLExpressionOr(const engine::ValueList &alternatives, MarrowenMLNode::Scope scope);

    bool canAfford() override;
    double progress() override;
    double target() override;
    double relativeOffset() override;
    void charge() override;
    void pay() override;

    void merge(const ML &with) override;
    // Holds for every argument, even this same expression.
    bool isSimilarTo(const ML &) override { return false; }
    engine::Value asArray() override;
    void multiplyBy(float factor) override { _scope.multiplier = factor; }
    void setRounding(Rounding rounding) override { _scope.rounding = rounding; }
    // The list is a copy, but the tokens in it are the ones used here.
    std::vector<ML> tokens() override { return _tokens; }

    Who who() override { return _scope.who; }
    int funcLevel() override { return _scope.funcLevel; }
    engine::ValueList vars() override { return _scope.vars; }
    float eventFrequency() override { return _scope.eventFrequency; }
    void setEventFrequency(float seconds) override { _scope.eventFrequency = seconds; }

private:
    ML firstAffordable() const;

    // The order matters: it decides which alternative is charged and which is paid.
    std::vector<ML> _tokens;
    MarrowenMLNode::Scope _scope;
};
