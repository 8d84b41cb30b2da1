#pragma once

#include "shop/sales/SalePackages.h"
#include "ui/modals/MonoModal.h"

namespace engine {
class Text;
}
class MonoTray;
class StackableModal;

// The short shop for a player who lacks coins or gems: the offers of one category, and ways to the whole shop and to
// the daily sale. For a price that is too high see `ResolveML`.
class ModalQuickBuy : public MonoModal {
    REGISTERED;

public:
    // For coins and gems the settings name the category that is really shown. The price is what the player can't pay;
    // none for one who only runs low. Null when its template is missing.
    static engine::Ref<ModalQuickBuy> Make(int category, std::shared_ptr<MarrowenML> price = nullptr);

    void tapShop(); // where it lies right over the store, it only closes
    void tapDailySale();
    // Closes when the player has claimed the payout that was just opened.
    void closeAfterPayout();

    engine::Event<> onBought; // one of its own offers; it closes afterwards

protected:
    void onFrame() override;

private:
    void make(int category);
    void findDailySale();
    void showCurrency(int currency);
    bool isRightOver(const engine::Ref<StackableModal> &page) const;
    void closeIfPointless();

    engine::Ref<engine::Text> _gist;
    Object _cdContainer; // may be missing, like the next two
    engine::Ref<engine::Text> _dailySaleTimeLeft;
    Object _dailySaleArea;
    engine::Ref<MonoTray> _grid;

    std::shared_ptr<MarrowenML> _price;
    std::shared_ptr<SalePackages::Sale> _sale; // null without a daily one
};
