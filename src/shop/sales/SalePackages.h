#pragma once

#include "engine/object/Component.h"
#include "engine/value/ValueList.h"

// The sales that the player is offered. It stands on the context.
// Stand-in: it asks for none, and there are none.
class SalePackages : public engine::Component {
    REGISTERED;

public:
    // Whether a package was paid for and not delivered.
    static bool hasRecoverablePackage();

    void getPackages(const std::function<void()> &callback) { callback(); }
    engine::ValueList activeSalePackages() const { return {}; }
};
