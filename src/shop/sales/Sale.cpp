/*
 * Works out what one sale offers and whether the player can have it now. The terms come from the
 * server's definition, over which `updateDefinition` lays the player's own row; counts and times
 * of purchases are read from that row when needed. `isAvailable` is where it all meets: progress
 * of the condition and changes of the row run it, and it raises the event when its answer flips.
 * As that uses `shared_from_this`, `activateListeners` must wait until a shared pointer owns the
 * sale.
 */
#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "core/time/ServerTime.h"
#include "core/values/Formatting.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/User.h"
#include "data/tables/TypeSelect.h"
#include "engine/value/Convert.h"
#include "server/commands/catalogue/ShopCommands.h"
#include "shop/sales/SalePackages.h"

#include <cmath>

using namespace engine;
using Sale = SalePackages::Sale;

// Looked up each time: a refresh of the player's rows drops those that the server hasn't got.
static std::shared_ptr<MarrowenRow> ownRow(int saleId) {
    const auto rows = Game::Me() ? Game::Me()->getRowSet("sale_packages") : nullptr;
    return rows ? rows->get({saleId}) : nullptr;
}

Sale::Sale(ValueMap definition) {
    setDefinition(std::move(definition));
}

void Sale::setDefinition(ValueMap definition) {
    _definition = std::move(definition);
    const std::string condition = convert::toText(_definition["visible_req"]);
    _visibleReq = MarrowenML::Make(Value(condition.empty() ? "[]" : condition));
}

Sale::~Sale() {
    // `visibleReq` shares the node out, so it may outlive the sale; it is disposed of here and not
    // left to its last owner.
    _visibleReq->dispose();
}

void Sale::followCondition() {
    // Settles `_active` before the condition's events start. `renew` comes here again, because the
    // listener belongs to the node that it has replaced.
    isAvailable();
    const auto visibleReqUpdate = [this](const auto &) { isAvailable(); };
    _visibleReq->onProgress.listen(this, visibleReqUpdate);
    _visibleReq->activateEvents(0);
}

void Sale::activateListeners() {
    followCondition();
    const auto salesUpdate = [this](const std::shared_ptr<MarrowenRow> &row) {
        if (row->getInt("id") != id())
            return;
        // The row's new numbers have to be in the definition before availability is judged by
        // them.
        updateDefinition();
        isAvailable();
    };
    if (const auto rows = Game::Me()->getRowSet("sale_packages")) {
        rows->onAdd.listen(this, salesUpdate);
        rows->onUpdate.listen(this, salesUpdate);
    }
}

void Sale::renew() {
    // The callback's `self` keeps the sale alive until the answer is there.
    ServerBase::SalePackagesGet([self = shared_from_this()](const ServerRequest::Ref &request) {
        const Value sales = request->parsed()["sales"];
        if (!sales.isList()) // a refusal
            return;
        for (const Value &definition : sales.list())
            if (convert::toInt32(definition["id"]) == self->id()) {
                // The old node is disposed of while it can still be reached, since `setDefinition`
                // replaces it. The player's row goes on top of the new terms before the condition
                // is followed and the views hear of it.
                self->_visibleReq->dispose();
                self->setDefinition(definition.map());
                self->updateDefinition();
                self->followCondition();
                return self->onNewDefinition.raise();
            }
        // At 1000 the end becomes 999, so `ended` holds at once. With a `coolDownTime` of 60,
        // `expired` follows at 1060.
        self->_definition.set("end_time", ServerTime::get() - 1); // it was taken back
        self->isAvailable();
    });
}

// What the player's row says holds over what all players get.
void Sale::updateDefinition() {
    if (const auto row = ownRow(id()))
        for (const auto [column, value] : row->nativeData())
            if (convert::parseInteger(convert::toText(value)).value_or(0) != 0)
                _definition.set(column, value);
}

int Sale::number(std::string_view key) const {
    return convert::toInt32(_definition[key]);
}

int Sale::ownNumber(std::string_view column) const {
    const auto row = ownRow(id());
    return row ? row->getInt(column) : 0;
}

std::shared_ptr<TypeRow> Sale::themeType() const {
    return theme() > 0 ? TypeSelect::Select("sale_package_themes", theme()) : nullptr;
}

std::shared_ptr<MarrowenMLNode> Sale::payout() const {
    return MarrowenML::Make(_definition["payout"]);
}

std::shared_ptr<MarrowenMLNode> Sale::cost() const {
    // For real money "cost" is a row number of "iaps", not markup, so it mustn't be parsed as a
    // price.
    return MarrowenML::Make(isIAP() ? Value("[]") : _definition["cost"]);
}

int Sale::timeLeft() const {
    return endTime() == -1 ? -1 : endTime() - ServerTime::get();
}

bool Sale::ended() const {
    return endTime() != -1 && endTime() < ServerTime::get();
}

int Sale::coolDownTime() {
    return Helpers::settingInt("sale_cooldown_time");
}

bool Sale::expired() const {
    return endTime() != -1 && endTime() < ServerTime::get() - coolDownTime();
}

bool Sale::isBoughtOut() const {
    return maxBuys() != -1 && ownNumber("buys") >= maxBuys();
}

bool Sale::isCoolingDown() const {
    // Bought at 1000 with a cooldown of 60, it cools up to and including 1060. The 1 that
    // `coolDownLeft` adds matches this: 1 second is left at 1060, none at 1061.
    return ServerTime::get() - ownNumber("buy_time") <= cooldown();
}

int Sale::coolDownLeft() const {
    return std::max(0, ownNumber("buy_time") + cooldown() + 1 - ServerTime::get());
}

bool Sale::isOver() const {
    return ended() || !_visibleReq->canAfford();
}

bool Sale::comesBack() const {
    // The endless sale is tested first, because its `timeLeft` of -1 would fail the comparison.
    return !isBoughtOut() && cooldown() > 0 && isCoolingDown() && (endTime() == -1 || coolDownLeft() < timeLeft());
}

bool Sale::isAvailable() {
    const bool available =
        !isCoolingDown() && ServerTime::get() >= startTime() && !ended() && _visibleReq->canAfford() && !isBoughtOut();
    // The new answer is stored before the event is raised, so a listener that asks again doesn't
    // raise it a second time.
    if (std::exchange(_active, available) != available)
        onUpdateAvailablilty.raise(shared_from_this());
    return available;
}

float Sale::price() const {
    const auto product = TypeSelect::Select("iaps", costId());
    return product ? product->getFloat("price_usd") : 0;
}

float Sale::value() const {
    return convert::toFloat(_definition["value"]);
}

float Sale::discount() const {
    // A price of 4.99 against a value of 19.99 gives 75.04, shown as 75: rounding down never
    // promises too much. Without a value there is no division.
    return value() > 0 ? std::floor((1 - price() / value()) * 100) : 0;
}

std::string Sale::discountText() const {
    return Helpers::Percent(int(discount()));
}

std::string Sale::iapPrice() const {
    return PublishingIAP::FormattedPrice(costId(), PublishingIAP::PriceType::Charged);
}

std::string Sale::iapValue() const {
    // A value of 19.5 becomes 19.99.
    return PublishingIAP::LocalizedValue(costId(), std::floor(value()) + 0.99f);
}

std::string Sale::localizedValue() const {
    return PublishingIAP::LocalizedValue(costId(), value());
}
