// Buying with the game's own money and with advertisements.
#include "contract/ShownPrice.h"
#include "engine/value/Convert.h"
#include "gameserver/commands/Command.h"
#include "gameserver/commands/Handlers.h"
#include "gameserver/protocol/Form.h"
#include "gameserver/rules/Condition.h"

#include <algorithm>
#include <iterator>
#include <utility>

namespace gameserver {

using engine::Value;

namespace {

// Counts the purchase, when the item is on sale for this player.
void takeFromShelf(const Command &command, const Value &item) {
    Row &bought = command.row("shop_items", engine::convert::toText(item["id"]));
    const std::int64_t most = item["max_buys"].integer();
    // A negative max_buys means no limit. With a max_buys of 3, a player with 0, 1 or 2 earlier
    // purchases passes and one with 3 is refused.
    Command::require(item["active"].integer() == 1 && (most < 0 || bought.number("buys") < most) &&
                         Condition(item["req_ml"]).isMet(command),
                     "not on sale");
    bought.add("buys", 1);
}

// Exists from the view of an advertisement until that has paid for an item.
Row &unspentView(const Command &command, const Value &placement) {
    // There is one row for each placement, so watching the same advertisement twice before buying
    // leaves one view to spend, not two.
    return command.secret("unspent_views", engine::convert::toText(placement));
}

void spendView(const Command &command, const Value &item) {
    Row &view = unspentView(command, item["ad_placement"]);
    Command::require(view.exists(), "no advertisement was watched");
    // Without the removal a single view would pay for any number of items.
    command.rows.remove(view);
}

// An item costs either a watched advertisement or amounts of the game's money; what the player
// gets for it is handled alike for both.
void sell(Command &command, const Value &item) {
    takeFromShelf(command, item);
    const std::string pricing = item["pricing"].text();
    if (pricing == "AdView") {
        spendView(command, item);
    } else {
        Command::require(pricing == "MML" || pricing == "None", "not for the game's money");
        // Stands before the charge: the payout that the client told is held against that of the
        // table, so a mismatch is refused while nothing has been taken yet.
        Command::requireShown(command.told(ShownPrice::payout), readAmounts(item["payout"]));
        command.charge(readAmounts(item["cost"]));
    }
    command.pay(readAmounts(item["payout"]));
    command.answer("payout", item["payout"]);
}

// Each currency has a price that grows with the number of units bought at once.
void topUp(Command &command) {
    const Value wanted = readJson(command.text("map"));
    Command::require(wanted.isMap(), "broken form: map");
    std::vector<Amount> total, bought;
    for (const auto [currency, units] : wanted.map()) {
        const Value type = command.tables.rows("currencies")[currency];
        // Units that aren't a whole number become 0, which the check on the count refuses.
        const std::int64_t count = engine::convert::parseInteger(engine::convert::toText(units)).value_or(0);
        const std::vector<Amount> price = readAmounts(type["top_up_cost"], int(count));
        // The price above was reckoned with the count cut down to an int, and holds only if
        // in_range finds that nothing was lost: 4294967297 units would have been priced as 1. An
        // empty price means that the currency isn't sold this way, not that it is free.
        Command::require(count > 0 && std::in_range<int>(count) && !price.empty(), "not for sale");
        std::ranges::copy(price, std::back_inserter(total));
        bought.push_back({"currencies", std::string(currency), "amount", count});
    }
    // Charged once, after the loop has accepted each currency, so that one bad entry refuses the
    // whole map.
    command.charge(total);
    command.pay(bought);
}

void showCardBack(Command &command) {
    Command::require(command.row("card_backs", command.text("cardBackType")).number("owned") == 1, "not owned");
    command.user().set("card_back", command.number("cardBackType"));
}

void buyCardBack(Command &command) {
    const Value type = command.offer("card_backs", "cardBackType");
    const std::vector<Amount> price = readAmounts(type["cost"]);
    Row &cardBack = command.row("card_backs", command.text("cardBackType"));
    // A card back without a price can't be bought at all, and one already owned isn't charged for
    // again.
    Command::require(type["active"].integer() == 1 && !price.empty() && cardBack.number("owned") == 0, "not for sale");
    const Value achievement = command.tables.rows("achievements")[engine::convert::toText(type["achievement"])];
    // A type whose achievement isn't in the tables is refused too, instead of passing without a
    // condition.
    Command::require(achievement.isMap() && Condition(achievement["requires"]).isMet(command), "not earned");
    command.charge(price);
    cardBack.set("owned", 1);
    // Needs the line before it, since showCardBack refuses a card back that isn't owned.
    showCardBack(command);
}

std::int64_t viewsOfToday(const Command &command, const Row &views) {
    // Nothing resets the count at midnight; a count from another day is simply read as 0. With
    // days of 86400 seconds, a last use at 86399 falls on day 0 and the time 86400 on day 1.
    return views.number("last_used") / secondsOfDay == command.now / secondsOfDay ? views.number("used_today") : 0;
}

void countView(const Command &command, const Value &placement) {
    Command::require(placement["active"].integer() == 1 && Condition(placement["req_ml"]).isMet(command) &&
                         Condition(command.tables.setting("ads_req_ml")).isMet(command),
                     "not offered");
    Row &views = command.row("ad_placements", command.text("placementId"));
    const std::int64_t cooldown = placement["cooldown"].integer();
    // After a view at 1000 with a cooldown of 300, the next is accepted from 1300 on. A cooldown
    // of 0 or less means no wait.
    Command::require(cooldown <= 0 || command.now >= views.number("last_used") + cooldown, "too early");
    std::int64_t allOfToday = 0;
    for (const Row *other : command.rows.all("user", command.player, "ad_placements"))
        allOfToday += viewsOfToday(command, *other);
    const std::int64_t today = viewsOfToday(command, views), most = placement["max_daily"].integer();
    // Two limits apply: that of this placement, where a negative number means none, and that of
    // the player's views of all placements together.
    Command::require((most < 0 || today < most) && allOfToday < command.setting("ad_watch_daily_max"), "no more today");
    // Set from the count of today instead of adding to the stored one: 5 views of yesterday become
    // 1, not 6.
    views.set("last_used", command.now).set("used_today", today + 1);
}

void watchAd(Command &command) {
    const Value placement = command.offer("ad_placements", "placementId");
    countView(command, placement);
    if (AdPlacementId(placement["id"].integer()) == AdPlacementId::DoublePoints)
        command.secret("last_game").set("ad_watched", 1);
    // Noted even when the item is bought in the same request, because sell() looks for this row
    // and removes it. Without an item the view stays for a later "ShopBuy".
    unspentView(command, placement["id"]).set("time", command.now);
    // The shop names its item here, or buys it afterwards.
    if (!command.has("shopItemId")) {
        command.pay(readAmounts(placement["payout"]));
        return command.answer("payout", placement["payout"]);
    }
    const Value item = command.offer("shop_items", "shopItemId");
    // The item must belong to the placement just watched, as spendView goes by the item's own
    // ad_placement and would otherwise spend a view of another one.
    Command::require(item["pricing"].text() == "AdView" && item["ad_placement"].integer() == placement["id"].integer(),
                     "not for an advertisement");
    sell(command, item);
}

} // namespace

static const Handlers handlers{
    {"ShopBuy", [](Command &command) { sell(command, command.offer("shop_items", "id")); }},
    {"CurrencyTopUp", topUp},
    {"CardBackSeen",
     [](Command &command) {
         // The result isn't used. The call stands here so that an id which it refuses doesn't get
         // a row marked as seen.
         command.offer("card_backs", "cardBackType");
         command.row("card_backs", command.text("cardBackType")).set("seen", 1);
     },
     Effect::Notes},
    {"CardBackSet", showCardBack},
    {"CardBackUnlock", buyCardBack},
    {"VideoAdWatched", watchAd},
};

} // namespace gameserver
