#include "game/powerups/info/ChickletPowerUpInventory.h"

#include "core/values/Formatting.h"
#include "data/rows/MarrowenRow.h"
#include "data/tables/TypeRow.h"
#include "engine/object/Register.h"
#include "engine/value/Convert.h"
#include "game/powerups/PowerupCatalogue.h"
#include "ui/binding/TieInDispatcher.h"
#include "ui/dialogs/ModalMessage.h"

using namespace engine;

REGISTER(ChickletPowerUpInventory, Component) {
    method("tapMe", &ChickletPowerUpInventory::tapMe);
}

TieInDataSource ChickletPowerUpInventory::process(TieInDataSource d) {
    if (!_row) {
        _type = d.type();
        _row = PowerupCatalogue::stock(_type->id());
        listen(_row->onUpdate, [this](const auto &row) { rowUpdated(row); });
    }
    _sprite = _type->getString("sprite");
    const int amount = _row->getInt("amount");
    d.set("amountText", "x" + Helpers::Grouped(amount));
    d.set("achtung", amount == 0);
    return d;
}

void ChickletPowerUpInventory::rowUpdated(const std::shared_ptr<MarrowenRow> &) {
    object().component<TieInDispatcher>()->redispatch();
}

void ChickletPowerUpInventory::tapMe() {
    if (_type)
        ModalMessage::Make(_type->getString("name") + "\n\n" + _type->getString("description"), nullptr, true, {},
                           _sprite);
}
