#pragma once

#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

class MonoTray;

// The cell of one row of "rarities", with all power-ups of that rarity in it.
class ChickletPowerUpRarity : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    TieInDataSource process(TieInDataSource d) override;

private:
    engine::Ref<MonoTray> _grid;
};
