#pragma once

#include "data/markup/MarrowenML.h"

#include <optional>

// An expression as a table's cell holds it: a list of tokens that count together. A cell with a plain number has no
// tokens and is affordable when the number is 1.
class MarrowenMLNode final : public MarrowenML {
public:
    // What tokens take from the expression that they were written in, also after they were merged into another.
    struct Scope {
        Who who;
        int funcLevel;
        engine::ValueList vars;
        float eventFrequency = 0;
        float multiplier = 1;
        Rounding rounding = Rounding::None;
        MarrowenMLNode *node; // none once it has gone
    };

    // From a text or a list of tokens.
    MarrowenMLNode(const engine::Value &ml, int funcLevel, const Who &who, const engine::ValueList &vars);
    ~MarrowenMLNode() override;

    bool canAfford() override;
    double progress() override;
    double target() override;
    double relativeOffset() override;
    void charge() override;
    void pay() override;

    void merge(const ML &with) override;
    bool isSimilarTo(const ML &) override { return false; }
    engine::Value asArray() override;
    void multiplyBy(float factor) override { _scope->multiplier = factor; }
    void setRounding(Rounding rounding) override { _scope->rounding = rounding; }
    float multiplier() const { return _scope->multiplier; }
    Rounding rounding() const { return _scope->rounding; }
    std::vector<ML> tokens() override;

    Who who() override { return _scope->who; }
    int funcLevel() override { return _scope->funcLevel; }
    engine::ValueList vars() override { return _scope->vars; }
    float eventFrequency() override { return _scope->eventFrequency; }
    void setEventFrequency(float seconds) override { _scope->eventFrequency = seconds; }

    void addEventListeners() override;
    void removeEventListeners() override;
    void dispose() override;

private:
    bool parse(const engine::Value &tokens); // false when they lead round in a circle

    std::vector<ML> _tokens; // only ever grows
    std::shared_ptr<Scope> _scope;
    std::optional<int> _forceResult;
};
