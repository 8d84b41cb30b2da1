#pragma once

#include "data/markup/MarrowenMLNode.h"

// A group of alternatives, each an expression. Its kind decides which of them must be met, and which are charged and
// paid.
class MarrowenMLExpressionBase : public MarrowenML {
public:
    MarrowenMLExpressionBase(const engine::ValueList &alternatives, MarrowenMLNode::Scope scope);

    double progress() override;
    double target() override;
    double relativeOffset() override;

    void merge(const ML &with) override;
    bool isSimilarTo(const ML &) override { return false; }
    engine::Value asArray() override;
    void multiplyBy(float factor) override { _scope.multiplier = factor; }
    void setRounding(Rounding rounding) override { _scope.rounding = rounding; }
    std::vector<ML> tokens() override { return _tokens; }

    Who who() override { return _scope.who; }
    int funcLevel() override { return _scope.funcLevel; }
    engine::ValueList vars() override { return _scope.vars; }
    float eventFrequency() override { return _scope.eventFrequency; }
    void setEventFrequency(float seconds) override { _scope.eventFrequency = seconds; }

protected:
    std::vector<ML> _tokens;

private:
    MarrowenMLNode::Scope _scope;
};
