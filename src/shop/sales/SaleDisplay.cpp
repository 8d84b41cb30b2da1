/*
 * Translates a sale into bound values, payout icons and a countdown, keeping nothing between
 * calls, so a view calls again whenever the terms or the time have moved on.
 */
#include "shop/sales/SaleDisplay.h"

#include "core/values/Formatting.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/tables/TypeRow.h"
#include "engine/text/Text.h"
#include "ui/binding/TieInDataSource.h"
#include "ui/rewards/MLDisplay.h"

void SaleDisplay::describe(const SalePackages::Sale &sale, TieInDataSource &data) {
    const auto theme = sale.themeType();
    // Without a theme the entries are set to empty text and not skipped, so a source that is used
    // again keeps nothing of the sale before.
    const auto ofTheme = [&](std::string_view column) { return theme ? theme->getString(column) : ""; };
    data.set("name", ofTheme("name"));
    data.set("description", ofTheme("description"));
    data.set("picture", ofTheme("picture"));
    data.set("burst", ofTheme("burst_colour"));
    data.set("frame", ofTheme("guarenteed_frame"));
    data.set("isIAP", sale.isIAP());
    data.set("cost", sale.cost());
    data.set("price", sale.isIAP() ? sale.iapPrice() : "");
    data.set("discount", sale.iapValue());
    data.set("percent", sale.discountText());
    data.set("hasEnd", sale.endTime() != -1);
}

void SaleDisplay::showInTwoRows(const SalePackages::Sale &sale, MLDisplay &top, MLDisplay &bottom) {
    constexpr int onTop = 3;
    top.clear();
    bottom.clear();
    const auto payout = sale.payout();
    int place = 0;
    // Of five items, places 0 to 2 go to the top and 3 and 4 to the bottom.
    for (const MarrowenML::ML &token : payout->tokens())
        (place++ < onTop ? top : bottom).show(token, false);
}

void SaleDisplay::showTimeLeft(const SalePackages::Sale &sale, engine::Text &label) {
    // The clamp shows 0 for a sale that has ended, and also for one without an end.
    label.setText(Helpers::TimeToHuman(std::max(0, sale.timeLeft()), 2, true));
}
