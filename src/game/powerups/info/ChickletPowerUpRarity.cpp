#include "game/powerups/info/ChickletPowerUpRarity.h"

#include "data/tables/TypeSelect.h"
#include "engine/object/Register.h"
#include "ui/lists/MonoTray.h"

REGISTER(ChickletPowerUpRarity, MonoChicklet) {
    field("_grid", &ChickletPowerUpRarity::_grid).required();
}

TieInDataSource ChickletPowerUpRarity::process(TieInDataSource d) {
    _grid->clear();
    _grid->fillWith(TypeSelect::Select("power_ups")->where("rarity", "=", d.type()->id())->rows(), true);
    return d;
}
