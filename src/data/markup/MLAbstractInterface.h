#pragma once

#include "engine/object/Registered.h"

#include <functional>

// A condition or a price that the program computes itself. Expressions name a registered class of this kind, and the
// arguments of its first constructor.
class MLAbstractInterface : public engine::Registered {
public:
    virtual double progress() = 0;
    virtual bool canAfford() = 0;
    virtual void pay() = 0;
    virtual void addEventListeners(std::function<void()> progressEvent) = 0;
    virtual void removeEventListeners() = 0;
};
