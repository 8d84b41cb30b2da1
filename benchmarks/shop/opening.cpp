#include "benchmarks/LobbyFrames.h"
#include "shop/items/Shelves.h"
#include "shop/screens/ModalShop.h"
#include "shop/screens/ModalShopTabbed.h"
#include "ui/modals/ModalStack.h"

// On a day with sales.
static void measureOpening(benchmark::State &state, const std::function<ModalStack::Modal()> &make) {
    LobbyFrames::measureLongest(state, "--player shopper --time 2027-12-29T12:00", [&](LobbyFrames &lobby) {
        lobby.prepare("tap modalSaleMainQueue/close");
        lobby.prepare("wait 1");
        lobby.run([&] { ModalStack::Current()->push(make()); });
    });
}

static void shopListOpens(benchmark::State &state) {
    measureOpening(state, [] { return ModalShop::Make(ShopCategory::None); });
}
FIGURE(shopListOpens, 8);

static void shopTabsOpen(benchmark::State &state) {
    measureOpening(state, [] { return ModalShopTabbed::Make(ModalShopTabbed::PowerUps); });
}
FIGURE(shopTabsOpen, 8);
