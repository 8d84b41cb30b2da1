/*
 * Declares a token that passes its questions on to an object behind an interface, and refuses to
 * be merged, compared, scaled or written out.
 */
#pragma once

#include "data/MLAbstractInterface.h"
#include "data/MarrowenMLLeaf.h"

// A token whose object answers for it. Without one it is 0 and never affordable.
class MarrowenMLLeafAbstract final : public MarrowenMLLeaf {
public:
    MarrowenMLLeafAbstract(const engine::ValueMap &data, const Scope &scope);
    // Has to happen here: once the base class's destructor runs, a virtual call no longer reaches
    // this override.
    ~MarrowenMLLeafAbstract() override { removeEventListeners(); }

    bool canAfford() override { return _mlInterface && _mlInterface->canAfford(); }
    double progress() override { return _mlInterface ? _mlInterface->progress() : 0; }
    void pay() override;
    void addEventListeners() override;
    void removeEventListeners() override;

    void merge(const ML &) override { refuse("merge"); }
    // Has no return value to give, so refuse must not come back.
    bool isSimilarTo(const ML &) override { refuse("isSimilarTo"); }
    engine::Value asArray() override { refuse("asArray"); }
    void multiplyBy(float) override { refuse("multiplyBy"); }
    void setRounding(Rounding) override { refuse("setRounding"); }

private:
    std::shared_ptr<MLAbstractInterface> _mlInterface;
    bool _listening = false;
};
