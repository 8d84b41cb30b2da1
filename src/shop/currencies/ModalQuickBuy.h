#pragma once

#include "shop/sales/SalePackages.h"
#include "ui/modals/MonoModal.h"

namespace engine {
class Text;
}
class MonoTray;

// The short shop for a player who lacks coins or gems: the offers of one category, and ways to the whole shop and to
// the daily sale. When it closes, what was bought in it is the player's, so that is the moment to try again:
//
//     ModalQuickBuy::Make(ShopCategory::Gems)->then(this, [this] { buyIfAffordable(); });
//
// For a price that is too high `ResolveML` does just this.
class ModalQuickBuy : public MonoModal {
    REGISTERED;

public:
    enum class Reason { CannotAfford, RunsLow }; // only the first is put into words

    // For coins and gems the settings name the category that is really shown. Null when its template is missing.
    static engine::Ref<ModalQuickBuy> Make(int category, Reason reason = Reason::CannotAfford);

    void tapShop();
    void tapDailySale();
    // Closes when the player has claimed the payout that was just opened.
    void closeAfterPayout();

protected:
    void onFrame() override;

private:
    void make(int category, Reason reason);
    void findDailySale();
    void showCurrency(int currency, Reason reason);

    engine::Ref<engine::Text> _gist;
    Object _cdContainer; // may be missing, like the next two
    engine::Ref<engine::Text> _dailySaleTimeLeft;
    Object _dailySaleArea;
    engine::Ref<MonoTray> _grid;

    std::shared_ptr<SalePackages::Sale> _sale; // null without a daily one
};
