#pragma once

#include "ui/modals/MonoModal.h"

// The base of a dialog that a `RollCall` makes from a template.
class RollCallModal : public MonoModal {
    REGISTERED;

public:
    // Gets the roll call's data and the object of its location. An override runs the callback when it is done.
    virtual void init(const engine::ValueMap & /*dict*/, std::function<void()> /*callback*/,
                      const Object & /*location*/) {}
};
