#pragma once

#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

// Cells about one power-up that decide nothing: their templates' receivers show the columns of its row.
class ChickletPowerUpInfo : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    TieInDataSource process(TieInDataSource data) override { return data; }
};

class ChickletPowerupLowInventory : public ChickletPowerUpInfo {
    REGISTERED;
};

class ChickletRevealCards : public ChickletPowerUpInfo {
    REGISTERED;
};

class ChickletUndoCards : public ChickletPowerUpInfo {
    REGISTERED;
};

class ChickletWildCards : public ChickletPowerUpInfo {
    REGISTERED;
};

class ChickletX2Cards : public ChickletPowerUpInfo {
    REGISTERED;
};
