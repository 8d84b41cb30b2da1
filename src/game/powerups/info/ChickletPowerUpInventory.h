#pragma once

#include "engine/object/Component.h"
#include "ui/binding/IDispatchInterceptor.h"

// The cell of one row of "power_ups" with the player's stock, which it follows; a tap tells what the power-up does.
// Beside the row's columns its receivers get "amountText", as "x1,234", and "achtung": there is none left.
class ChickletPowerUpInventory : public engine::Component, public IDispatchInterceptor {
    REGISTERED;

public:
    TieInDataSource process(TieInDataSource d) override;
    void rowUpdated(const std::shared_ptr<MarrowenRow> &row);
    void tapMe();

private:
    std::string _sprite;
    std::shared_ptr<MarrowenRow> _row;
    std::shared_ptr<TypeRow> _type;
};
