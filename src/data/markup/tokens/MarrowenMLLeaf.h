#pragma once

#include "data/markup/MarrowenMLNode.h"

#include <string>

class MarrowenRow;

// One token of an expression: a condition, a price or a reward, read from its map. What it is evaluated for stands in
// the expression that it was written in.
class MarrowenMLLeaf : public MarrowenML {
public:
    using Scope = std::shared_ptr<MarrowenMLNode::Scope>;

    // By the map's "type". An unknown one is logged and gives none.
    static std::shared_ptr<MarrowenMLLeaf> Make(const engine::ValueMap &data, const Scope &scope);
    // Has all but the listeners.
    std::shared_ptr<MarrowenMLLeaf> copy() const { return Make(_data, _scope); }

    // The map may belong to a table: write to it with `setData` only.
    const engine::ValueMap &data() const { return _data; }
    void setData(std::string_view key, const engine::Value &value);
    void removeData(std::string_view key);

    // The condition under which the token counts; none for most.
    Node req() const;
    bool isActive() override { return !_hasReq || meetsReq(); }
    // Counting begins at a baseline that was recorded in the player's rows.
    bool hasRelativeProgress() const { return _hasRelative; }
    double relativeProgress();
    // The column of the game table's row that the token is about.
    std::string typeValue(std::string_view column);

    bool canAfford() override;
    double target() override;
    double relativeOffset() override { return _hasRelative ? relativeProgress() : 0; }
    void charge() override {}
    void pay() override {}

    void merge(const ML &) override {}
    bool isSimilarTo(const ML &) override { return false; }
    engine::Value asArray() override { return _data; }
    void multiplyBy(float) override {}
    void setRounding(Rounding) override {}

    Who who() override { return _scope->who; }
    int funcLevel() override { return _scope->funcLevel; }
    engine::ValueList vars() override { return _scope->vars; }
    float eventFrequency() override { return _scope->eventFrequency; }
    void setEventFrequency(float seconds) override { _scope->eventFrequency = seconds; }

    void dispose() override;

    // The value of a key that may ask for a variable, a function of the level, the time and the like.
    engine::Value getSpecial(const engine::Value &cell);

protected:
    MarrowenMLLeaf(engine::ValueMap data, Scope scope);

    std::string text(std::string_view key) const; // empty when absent
    std::string rowKeyText();
    std::shared_ptr<MarrowenRow> relativeRow();
    bool compare(double progress);
    void sendProgress();
    [[noreturn]] void refuse(std::string_view operation) const;

private:
    enum class Comparison : char { None, More, AtLeast, Less, AtMost, Equal };

    bool meetsReq() const;
    void readTarget();
    engine::Value progressOf(const engine::ValueMap &special);
    void targetMlModified();
    void report();
    void followUp();

    engine::ValueMap _data;
    Scope _scope;
    bool _hasReq;
    bool _hasRelative;
    Comparison _comparison;
    std::optional<double> _fixedTarget; // none when it must be found anew each time
    double _offProgress = 0;            // when reports were paused
    ML _targetMLProgress;               // whose progress is the target
};
