#pragma once

#include "engine/object/Routine.h"
#include "ui/modals/StackableModal.h"

class MonoTray;

// The shop as one list: the sales, then a shelf for each row of "shop_categories". Unless the setting "new_shop" asks
// for `ModalShopTabbed`, the top bar opens this one. The caller pushes it on a `ModalStack`.
class ModalShop : public StackableModal {
    REGISTERED;

public:
    // It scrolls to that category; see `ShopCategory`.
    static engine::Ref<ModalShop> Make(int category);

private:
    engine::Routine fill(int category);

    engine::Ref<MonoTray> _tray;
};
