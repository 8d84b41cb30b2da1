/*
 * Lets an object of a configurable class decide whether the token is affordable and how far it has
 * come, asking it anew each time.
 */
#pragma once

#include "data/markup/MLAbstractInterface.h"
#include "data/markup/tokens/MarrowenMLLeafCondition.h"

// A token whose object answers for it. Without one it is 0 and never affordable.
class MarrowenMLLeafAbstract final : public MarrowenMLLeafCondition {
public:
    MarrowenMLLeafAbstract(const engine::ValueMap &data, const Scope &scope);
    // The object's callback holds a bare pointer to this token, so it has to be withdrawn before
    // the token goes.
    ~MarrowenMLLeafAbstract() override { removeEventListeners(); }

    bool canAfford() override { return _mlInterface && _mlInterface->canAfford(); }
    double progress() override { return _mlInterface ? _mlInterface->progress() : 0; }
    void pay() override;
    void addEventListeners() override;
    void removeEventListeners() override;

    bool isSimilarTo(const ML &) override { refuse("isSimilarTo"); }

private:
    std::shared_ptr<MLAbstractInterface> _mlInterface;
    bool _listening = false;
};
