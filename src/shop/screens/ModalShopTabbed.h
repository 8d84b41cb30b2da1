#pragma once

#include "ui/modals/StackableModal.h"

class MonoTray;
class TabControl;

// The shop in five tabs, each a grid that is filled anew whenever its tab is chosen. The setting "new_shop" puts it in
// the place of `ModalShop`. The caller pushes it on a `ModalStack`.
class ModalShopTabbed : public StackableModal {
    REGISTERED;

public:
    enum Tab { Sales, PowerUps, Gems, Coins, ClubCash };

    static engine::Ref<ModalShopTabbed> Make(int focusTab);

    void changeStorePage(int tabId);
    void tapMyPowerUps();
    void close() override;

private:
    struct StateSales;
    struct StatePowerups;
    struct StateGems;
    struct StateCoins;
    struct StateClubCash;

    void addTabs(int focusTab);

    engine::Ref<MonoTray> _salesGrid;
    engine::Ref<MonoTray> _navigationGrid; // a dot for each sale
    engine::Ref<MonoTray> _gemsGrid;
    engine::Ref<MonoTray> _coinsGrid;
    engine::Ref<MonoTray> _clubGrid;
    engine::Ref<MonoTray> _powerupsGrid;
    engine::Ref<TabControl> _tabControl;
    engine::Subscription _selection;
};
