/*
 * Tries to get the player from an unaffordable price to an affordable one. A price in a single
 * currency with a quick-buy shop opens that shop; otherwise, if each token is a currency that can
 * be topped up, the player is asked to confirm a top-up, and failing that a message is shown.
 * canDoTopUp gathers the amounts, doTopUp prices them and topUpConfirm sends them, so they must
 * run in that order. The ways out meet in end, which calls one of the two callbacks.
 */
#include "data/ResolveML.h"

#include "core/Game.h"
#include "data/LocalizationLoader.h"
#include "data/MarrowenMLLeafCell.h"
#include "data/Reading.h"
#include "data/TypeSelect.h"
#include "data/User.h"
#include "engine/base/Static.h"
#include "platform/AnalyticsWrapper.h"
#include "server/ShopCommands.h"
#include "shop/ModalQuickBuy.h"
#include "ui/ModalConfirm.h"
#include "ui/ModalMessage.h"

#include <algorithm>
#include <cmath>

using namespace engine;

namespace {

// Buys the whole price unless topUpRules is set to something else.
Static<ResolveML::TopUpRules> rules([] { return ResolveML::TopUpRules::BuyAll; });

using Cell = std::shared_ptr<MarrowenMLLeafCell>;

// Null for any token that isn't a cell of the currencies row set.
Cell currencyOf(const MarrowenML::ML &token) {
    const auto cell = std::dynamic_pointer_cast<MarrowenMLLeafCell>(token);
    return cell && cell->rowSet() == "currencies" ? cell : nullptr;
}

} // namespace

// One attempt. Dialogs and commands that it waits for keep it.
class ResolveML::Resolution : public std::enable_shared_from_this<Resolution> {
public:
    Resolution(std::shared_ptr<MarrowenML> ml, std::function<void()> success, std::function<void()> fail)
        : _ml(std::move(ml)), _success(std::move(success)), _fail(std::move(fail)) {}

    void begin() {
        if (isOnly("2"))
            buy("quick_buy_coins", 3);
        else if (isOnly("1"))
            buy("quick_buy_premium", 4);
        else if (canDoTopUp())
            doTopUp();
        else
            noResolution();
    }

private:
    using Amounts = ServerBase::CurrencyTopUp::Amounts;

    bool isOnly(std::string_view currency) const;
    void buy(std::string_view target, int category);
    void quickBuy();
    bool canDoTopUp();
    void doTopUp();
    void topUpConfirm();
    void noResolution();
    std::string nameOfCost() const;
    void end(bool isAffordable);

    std::shared_ptr<MarrowenML> _ml;
    std::function<void()> _success;
    std::function<void()> _fail;
    Amounts _topUpMap; // by currency
    MarrowenML::Node _topUpTotalCost;
};

ResolveML::TopUpRules &ResolveML::topUpRules() {
    return *rules;
}

ResolveML::ResolveML(std::shared_ptr<MarrowenML> ml, std::function<void()> success, std::function<void()> fail) {
    // It must be owned by a shared pointer before begin, which relies on shared_from_this.
    // Afterwards only the callbacks of dialogs and commands hold it.
    std::make_shared<Resolution>(std::move(ml), std::move(success), std::move(fail))->begin();
}

bool ResolveML::Resolution::isOnly(std::string_view currency) const {
    const auto tokens = _ml->tokens();
    const Cell cell = tokens.size() == 1 ? currencyOf(tokens[0]) : nullptr;
    return cell && cell->rowKey() == currency;
}

void ResolveML::Resolution::buy(std::string_view target, int category) {
    AnalyticsWrapper::StoreOpened(AnalyticsWrapper::StoreType::Premium, "resolver", target);
    // Without a shop to wait for, the outcome is settled at once.
    if (const auto shop = ModalQuickBuy::Make(category))
        shop->onClose.listen(nobody, [self = shared_from_this()] { self->quickBuy(); });
    else
        quickBuy();
}

// Closing the shop doesn't prove a purchase, so the price is asked again.
void ResolveML::Resolution::quickBuy() {
    end(_ml->canAfford());
}

// Also fills _topUpMap, adding up tokens of the same currency: 40 and 25 become one entry of 65.
// One token that can't be topped up rules out the whole price, and so does a price without tokens.
bool ResolveML::Resolution::canDoTopUp() {
    const auto tokens = _ml->tokens();
    for (const auto &token : tokens) {
        const Cell cell = currencyOf(token);
        const auto currency = cell ? TypeSelect::Select("currencies", cell->rowKey()) : nullptr;
        if (!currency || cell->column() != "amount" || !currency->hasColumn("top_up_cost") ||
            !MarrowenML::HasMarrowenMLContent(currency->getString("top_up_cost")))
            return false;
        // Fractions are dropped, so a target of 12.9 counts as 12.
        const int amount = reading::integer(std::trunc(cell->target()));
        const auto known = std::ranges::find(_topUpMap, currency->id(), &Amounts::value_type::first);
        if (known == _topUpMap.end())
            _topUpMap.emplace_back(currency->id(), amount);
        else
            known->second += amount;
    }
    return !tokens.empty();
}

void ResolveML::Resolution::doTopUp() {
    _topUpTotalCost = MarrowenML::Make("[]");
    Amounts bought;
    for (auto [currency, amount] : _topUpMap) {
        // For a price of 65 with 50 in hand, FillGap buys 15 and BuyAll 65. The loop works on
        // copies, so _topUpMap is unchanged until it is replaced below.
        if (topUpRules() == TopUpRules::FillGap)
            amount -= (*Game::Me())["currencies"]->getOrCreate({currency})->getInt("amount");
        if (amount <= 0)
            continue;
        bought.emplace_back(currency, amount);
        // The amount is passed as the expression's level, so the cost is worked out for that
        // quantity.
        _topUpTotalCost->merge(TypeSelect::Select("currencies", currency)->getMML("top_up_cost", amount));
    }
    // From here the map holds just what the total cost covers; topUpConfirm sends it as it is.
    _topUpMap = std::move(bought);
    const auto self = shared_from_this();
    ModalConfirm::Make(
        LocalizationLoader::GetLocalized("Source.CANNOT_AFFORD_COMPLETE_USING", {nameOfCost()}), _topUpTotalCost,
        [self] { self->topUpConfirm(); }, [self] { self->end(false); });
}

std::string ResolveML::Resolution::nameOfCost() const {
    const auto tokens = _topUpTotalCost->tokens();
    const auto cell = tokens.size() == 1 ? std::dynamic_pointer_cast<MarrowenMLLeafCell>(tokens[0]) : nullptr;
    const auto currency = cell ? TypeSelect::Select("currencies", cell->rowKey()) : nullptr;
    return currency ? currency->getString("name") : "other currencies";
}

// If the top-up's own cost can't be afforded, a nested resolution deals with that first. Its
// success comes back here and the cost is checked again; its failure ends this attempt too.
void ResolveML::Resolution::topUpConfirm() {
    const auto self = shared_from_this();
    if (_topUpTotalCost->canAfford())
        ServerBase::CurrencyTopUp(_topUpMap, [self](const auto &request) { self->end(request->succeeded()); });
    else
        ResolveML(
            _topUpTotalCost, [self] { self->topUpConfirm(); }, [self] { self->end(false); });
}

void ResolveML::Resolution::noResolution() {
    // Whoever waits hears of the failure, whatever becomes of the message.
    guarded([] { ModalMessage::Make(LocalizationLoader::GetLocalized("Source.CANNOT_AFFORD"), nullptr, true); });
    end(false);
}

void ResolveML::Resolution::end(bool isAffordable) {
    if (const auto &callback = isAffordable ? _success : _fail)
        callback();
}
