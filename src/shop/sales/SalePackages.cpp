/*
 * Keeps the sales that are known and answers questions about them. `created` asks the server
 * unless it did so recently, `learn` adds what is new, and `finishWaiting` then serves those who
 * called `getPackages` too early. The list is static, so it outlasts each context, and it is
 * emptied when the player changes. Reading it through `salePackages` also drops expired sales, so
 * an id that a view still holds may find nothing in `buy`.
 */
#include "shop/sales/SalePackages.h"

#include "core/contexts/Game.h"
#include "core/time/ServerTime.h"
#include "core/time/StillAhead.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRowSet.h"
#include "engine/object/Register.h"
#include "engine/value/Convert.h"
#include "server/commands/catalogue/ShopCommands.h"
#include "shop/sales/SalePackagePurchase.h"

using namespace engine;
using Sales = SalePackages::Sales;

REGISTER(SalePackages, Component) {}

namespace {

constexpr int secondsBetweenChecks = 300;

struct Known {
    // Weak, so that the list doesn't keep a former player alive.
    std::weak_ptr<User> player;
    Sales sales;
    int lastCheck = 0;
};
Static<Known> known;

std::shared_ptr<SalePackages::Sale> findSale(int id) {
    const auto found = std::ranges::find(known->sales, id, &SalePackages::Sale::id);
    return found == known->sales.end() ? nullptr : *found;
}

// A sale that is known keeps its definition.
void learn(const ValueList &definitions) {
    for (const Value &definition : definitions)
        if (!findSale(convert::toInt32(definition["id"]))) {
            const auto sale = std::make_shared<SalePackages::Sale>(definition.map());
            // Possible only now that a shared pointer owns the sale. It is added within the loop,
            // so an id that comes twice in one answer is taken once.
            sale->activateListeners();
            known->sales.push_back(sale);
        }
}

Sales sorted(Sales sales) {
    // Stable, so sales with equal priority and end keep the order in which they were learned.
    std::ranges::stable_sort(sales, SalePackages::sortPriority);
    return sales;
}

} // namespace

void SalePackages::created() {
    // The time of the last check goes back to 0 too, or the new player would wait out the former
    // one's interval.
    if (known->player.lock() != Game::Me())
        *known = {Game::Me(), {}, 0};
    if (!Game::Me() || Helpers::IsStillAhead(known->lastCheck + secondsBetweenChecks + 1, secondsBetweenChecks + 1))
        return finishWaiting();
    ServerBase::SalePackagesGet([self = Ref(this)](const ServerRequest::Ref &request) {
        // Guarded, so that a bad answer doesn't stop the lines below, without which the callbacks
        // would wait on. The sales are learned even if the component has gone meanwhile.
        guarded([&] { learn(request->parsed()["sales"].list()); });
        known->lastCheck = ServerTime::get();
        if (self)
            self->finishWaiting();
    });
}

void SalePackages::finishWaiting() {
    // Cleared first, so a callback that calls `getPackages` is answered at once. The queue is
    // swapped out before the loop, which therefore runs over a list that nobody adds to.
    _waitingForPackages = false;
    const Sales sales = salePackages();
    for (const auto &callback : std::exchange(_waitCallbacks, {}))
        guarded([&] { callback(sales); });
}

void SalePackages::getPackages(std::function<void(const Sales &)> callback) {
    if (_waitingForPackages)
        _waitCallbacks.push_back(std::move(callback));
    else
        callback(salePackages());
}

Sales SalePackages::salePackages() const {
    std::erase_if(known->sales, [](const auto &sale) { return sale->expired(); });
    return known->sales;
}

Sales SalePackages::activeSalePackages() const {
    Sales sales = salePackages();
    // This filters the copy; sales that aren't available now stay known.
    std::erase_if(sales, [](const auto &sale) { return !sale->isAvailable(); });
    return sales;
}

Sales SalePackages::salePackagesSorted() const {
    return sorted(salePackages());
}

Sales SalePackages::activeSalePackagesSorted() const {
    return sorted(activeSalePackages());
}

bool SalePackages::sortPriority(const std::shared_ptr<Sale> &x, const std::shared_ptr<Sale> &y) {
    // Priority 1 ending at 500 comes before priority 1 ending at 900, and both before priority 2.
    // An endless sale, with -1, leads its priority.
    return std::pair(x->priority(), x->endTime()) < std::pair(y->priority(), y->endTime());
}

std::shared_ptr<SalePackages::Sale> SalePackages::getSpecificSale(int saleId) const {
    return findSale(saleId);
}

bool SalePackages::hasRecoverablePackage() {
    const auto products = Game::Me()->getRowSet("iaps");
    return products && std::ranges::any_of(products->rows(), [](const auto &product) {
               // Two buys and one use mean that one package is still owed. There must be a player
               // when this is called.
               return product->getInt("uses") < product->getInt("buys") && product->getInt("sale_package") == 1;
           });
}

void SalePackages::buy(int id, Delegate<IBuySalePackageDelegate> buyDelegate, const ValueMap &purchaseData,
                       ServerData processData) const {
    const auto sale = findSale(id); // one that has expired may be forgotten, while a view still shows it
    // `expired`, not `ended`: with an end at 1000 and a `coolDownTime` of 60, a purchase still
    // goes through at 1060 and is refused from 1061.
    if (!sale || sale->expired())
        return buyDelegate.tell(&IBuySalePackageDelegate::onSaleExpired);
    // With a cooldown of 0 `isCoolingDown` still holds in the very second of the last purchase,
    // hence the test for a cooldown above 0.
    if (sale->isBoughtOut() || (sale->cooldown() > 0 && sale->isCoolingDown()))
        return buyDelegate.tell(&IBuySalePackageDelegate::onMaxBuys);
    const auto purchase = std::make_shared<SalePackagePurchase>(sale, std::move(buyDelegate));
    if (sale->isIAP())
        purchase->buyWithIAP(purchaseData, std::move(processData));
    else
        purchase->buyWithML();
}
