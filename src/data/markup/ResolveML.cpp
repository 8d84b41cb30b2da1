/*
 * Helps a player towards a price and reports the outcome through `success` or `fail`. The
 * constructor picks one way: pointing to the coins of the running game, the steps for coins or for
 * premium currency, a top-up paid with something else, or a plain refusal. Later steps run in
 * callbacks that hold copies of the object, and these share one `Attempt`. Across all attempts,
 * only one top-up is under way at a time.
 */
#include "data/markup/ResolveML.h"

#include "core/contexts/Game.h"
#include "data/markup/tokens/MarrowenMLLeafCell.h"
#include "data/player/User.h"
#include "data/rows/Reading.h"
#include "data/tables/LocalizationLoader.h"
#include "data/tables/TypeSelect.h"
#include "engine/base/Static.h"
#include "platform/analytics/AnalyticsWrapper.h"
#include "server/commands/PriceCheck.h"
#include "server/commands/catalogue/ShopCommands.h"
#include "shop/currencies/LocalCoinManager.h"
#include "shop/currencies/ModalQuickBuy.h"
#include "ui/dialogs/Asking.h"
#include "ui/dialogs/ModalConfirm.h"
#include "ui/dialogs/ModalMessage.h"

#include <algorithm>
#include <cmath>

using namespace engine;

namespace {

// BuyAll buys the whole price, FillGap only what the player lacks. The rule holds for all attempts
// and can be changed through `topUpRules`.
Static<ResolveML::TopUpRules> rules([] { return ResolveML::TopUpRules::BuyAll; });

// The attempt whose top-up the player has agreed to, until the server has answered.
Static<std::weak_ptr<const void>> toppingUp;

using Cell = std::shared_ptr<MarrowenMLLeafCell>;

Cell currencyOf(const MarrowenML::ML &token) {
    const auto cell = std::dynamic_pointer_cast<MarrowenMLLeafCell>(token);
    return cell && cell->rowSet() == "currencies" ? cell : nullptr;
}

// Whether the token is an amount of a currency that can be topped up.
bool isForSale(const MarrowenML::ML &token) {
    const Cell cell = currencyOf(token);
    // A currency without a top-up cost, or with "[]" or "0" as its cost, can't be topped up.
    const auto currency = cell ? TypeSelect::Select("currencies", cell->rowKey()) : nullptr;
    return currency && cell->column() == "amount" && currency->hasColumn("top_up_cost") &&
           MarrowenML::HasMarrowenMLContent(currency->getString("top_up_cost"));
}

// By currency, for a price whose tokens are all for sale.
ServerBase::CurrencyTopUp::Amounts unitsToBuy(MarrowenML &price) {
    ServerBase::CurrencyTopUp::Amounts amounts;
    for (const auto &token : price.tokens()) {
        // `currencyOf` can't be null here, because `canDoTopUp` has let only currency cells
        // through.
        const int currency = reading::integer(currencyOf(token)->rowKey());
        auto known = std::ranges::find(amounts, currency, &std::pair<int, int>::first);
        if (known == amounts.end())
            known = amounts.emplace(known, currency, 0);
        // Targets in the same currency add up, each without its fraction: 10.5 and 5.9 give 15.
        known->second = reading::integer(known->second + std::trunc(token->target()));
    }
    // For a price of 100 with 30 at hand, 70 are left to buy. The subtraction runs in 64 bits so
    // that it can't overflow.
    if (*rules == ResolveML::TopUpRules::FillGap)
        for (auto &[currency, units] : amounts)
            units = reading::integer(std::int64_t(units) -
                                     (*Game::Me())["currencies"]->getOrCreate({currency})->getInt("amount"));
    // Whoever has 50 and needs 20 comes to -30 under FillGap; such a currency is not bought.
    std::erase_if(amounts, [](const auto &amount) { return amount.second <= 0; });
    return amounts;
}

// Null when the message can't be shown: whoever waits must hear of the failure all the same.
Ref<MonoModal> sayCannotAfford() {
    Ref<MonoModal> message;
    guarded(
        [&] { message = ModalMessage::Make(LocalizationLoader::GetLocalized("Source.CANNOT_AFFORD"), nullptr, true); });
    return message;
}

} // namespace

// What one step stores here, the next one finds, whichever copy of the object it runs on. The
// callbacks keep it alive while a dialog or the server is awaited.
struct ResolveML::Attempt {
    std::shared_ptr<MarrowenML> ml;
    std::function<void()> success;
    std::function<void()> fail;
    // Units to buy by currency. `doTopUp` fills this and the cost, and `topUpConfirm` uses both
    // once the player has agreed.
    ServerBase::CurrencyTopUp::Amounts topUpMap = {};
    MarrowenML::Node topUpTotalCost = {};
    // Set by a purchase in the quick shop and read when that shop closes.
    bool hasBought = false;
};

ResolveML::TopUpRules &ResolveML::topUpRules() {
    return *rules;
}

ResolveML::ResolveML(std::shared_ptr<MarrowenML> ml, std::function<void()> success, std::function<void()> fail)
    : _attempt(new Attempt{std::move(ml), std::move(success), std::move(fail)}) {
    // The order matters. Coins that the running game has already found must not lead to the shop,
    // and a price in coins or premium currency alone has its own steps even if it could be topped
    // up.
    if (isCoins() && hasFoundEnough())
        waitForGame();
    else if (isCoins())
        doCoins();
    else if (isPremium())
        doPremium();
    else if (canDoTopUp())
        doTopUp();
    else
        noResolution();
}

bool ResolveML::isOnly(int currency) const {
    const auto tokens = _attempt->ml->tokens();
    // Exactly one active token is required, so a price of gems and coins together is not one of
    // gems only.
    const Cell cell = tokens.size() == 1 ? currencyOf(tokens[0]) : nullptr;
    return cell && cell->rowKey() == std::to_string(currency);
}

// What the running game has found is on the counter, and the player's only when that is over.
bool ResolveML::hasFoundEnough() const {
    return !_attempt->ml->canAfford() && LocalCoinManager::CanSpare(_attempt->ml);
}

void ResolveML::waitForGame() const {
    // The attempt fails at once, without waiting for the message to be closed. The player can try
    // again after the game.
    ModalMessage::Make(LocalizationLoader::GetLocalized("Source.SHOP_COINS_OF_GAME"));
    fail();
}

void ResolveML::buy(std::string_view target, int category) const {
    AnalyticsWrapper::StoreOpened(AnalyticsWrapper::StoreType::Premium, "resolver", target);
    if (const auto shop = ModalQuickBuy::Make(category, _attempt->ml)) {
        // A purchase is only noted here; the outcome is decided when the shop closes. If neither
        // the shop nor the message can be shown, the attempt fails at once, so that the caller
        // still gets an answer.
        shop->onBought.listen(nobody, [attempt = _attempt] { attempt->hasBought = true; });
        shop->onClose.listen(nobody, [*this] { quickBuy(); });
    } else if (const auto message = sayCannotAfford()) // its "Okay" buys nothing, even if coins have come meanwhile
        message->onClose.listen(nobody, [*this] { fail(); });
    else
        fail();
}

// Who closes it has declined, even if the money has come in another way.
void ResolveML::quickBuy() const {
    // A purchase alone is not enough, since it may be too small for the price.
    const bool isResolved = _attempt->hasBought && PriceCheck::canPay(_attempt->ml);
    isResolved ? success() : fail();
}

bool ResolveML::canDoTopUp() const {
    const auto tokens = _attempt->ml->tokens();
    // `all_of` is true for an empty list, so a price without tokens has to be ruled out
    // separately.
    return !tokens.empty() && std::ranges::all_of(tokens, isForSale);
}

void ResolveML::doTopUp() const {
    _attempt->topUpMap = unitsToBuy(*_attempt->ml);
    _attempt->topUpTotalCost = MarrowenML::Make("[]");
    // Costs of the same kind add up while merging, so several currencies to top up can still end
    // in a single token, which `nameOfCost` can then name.
    for (const auto &[currency, units] : _attempt->topUpMap)
        _attempt->topUpTotalCost->merge(TypeSelect::Select("currencies", currency)->getMML("top_up_cost", units));
    ModalConfirm::Make(
        LocalizationLoader::GetLocalized("Source.CANNOT_AFFORD_COMPLETE_USING", {nameOfCost()}),
        _attempt->topUpTotalCost, [*this] { topUpConfirm(); }, [*this] { fail(); });
}

std::string ResolveML::nameOfCost() const {
    const auto tokens = _attempt->topUpTotalCost->tokens();
    // Only a single token can be named. Several tokens, or none at all, get the general text.
    const auto cell = tokens.size() == 1 ? std::dynamic_pointer_cast<MarrowenMLLeafCell>(tokens[0]) : nullptr;
    const auto currency = cell ? TypeSelect::Select("currencies", cell->rowKey()) : nullptr;
    if (!currency)
        return LocalizationLoader::GetLocalized("Source.OTHER_CURRENCIES");
    return currency->getString(currency->hasColumn("name_plural") ? "name_plural" : "name");
}

void ResolveML::topUpConfirm() const {
    // The player may want what is on its way, and would pay for it twice.
    if (!toppingUp->expired()) {
        ModalMessage::Make(LocalizationLoader::GetLocalized("Source.PURCHASE_IN_PROGRESS"));
        return fail();
    }
    // The cost may itself be out of reach. A second attempt then deals with that cost, and its
    // success leads back here, where both checks run again. Its failure goes straight to the first
    // caller.
    if (!PriceCheck::canPay(_attempt->topUpTotalCost)) {
        ResolveML(
            _attempt->topUpTotalCost, [*this] { topUpConfirm(); }, _attempt->fail);
        return;
    }
    *toppingUp = _attempt;
    // The attempt is marked before the command goes out, which shuts out a second top-up. The mark
    // is a weak pointer and the callback holds the attempt: should the callback be dropped
    // unanswered, the mark expires with the last copy and blocks nobody.
    ServerBase::CurrencyTopUp(_attempt->topUpMap,
                              Asking::orMessage([*this](const auto &request) { afterTopUp(*request); }),
                              PriceCheck::shown(_attempt->topUpTotalCost));
}

void ResolveML::afterTopUp(const ServerRequest &request) const {
    // Must come before the callbacks: `success` may start another top-up, which would be refused
    // while the mark still stands.
    toppingUp->reset();
    request.succeeded() ? success() : fail();
}

void ResolveML::noResolution() const {
    // The failure is reported right away, with the message still open.
    sayCannotAfford();
    fail();
}

void ResolveML::success() const {
    // Both callbacks may be left empty.
    if (_attempt->success)
        _attempt->success();
}

void ResolveML::fail() const {
    if (_attempt->fail)
        _attempt->fail();
}
