#include "benchmarks/Figure.h"
#include "benchmarks/Measure.h"
#include "shop/items/Shelves.h"
#include "shop/screens/ModalShop.h"
#include "shop/screens/ModalShopTabbed.h"
#include "tools/stage/Stage.h"
#include "ui/modals/ModalStack.h"

#include <algorithm>

// Milliseconds of the longest frame in the second in which a shop is opened for the first time, on a day with sales.
static void measureOpening(benchmark::State &state, const std::function<ModalStack::Modal()> &make) {
    std::vector<double> longest;
    for (auto _ : state) {
        stage::Stage stage;
        stage.perform("options --template contexts/contextMain --player shopper --time 2027-12-29T12:00");
        stage.perform("wait 10");
        stage.perform("tap modalSaleMainQueue/close");
        stage.perform("wait 1");
        const auto frame = [&] { stage.driver().step(Driver::frameLength); };
        double seconds = secondsOf([&] {
            ModalStack::Current()->push(make());
            frame();
        });
        for (int i = 0; i < 60; ++i)
            seconds = std::max(seconds, secondsOf(frame));
        longest.push_back(1000 * seconds);
    }
    std::ranges::sort(longest);
    state.counters["figure"] = longest[longest.size() / 2];
}

static void shopListOpens(benchmark::State &state) {
    measureOpening(state, [] { return ModalShop::Make(ShopCategory::None); });
}
FIGURE(shopListOpens, 8);

static void shopTabsOpen(benchmark::State &state) {
    measureOpening(state, [] { return ModalShopTabbed::Make(ModalShopTabbed::PowerUps); });
}
FIGURE(shopTabsOpen, 8);
