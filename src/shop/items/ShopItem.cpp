/*
 * Works out whether an offer can be bought now and gathers the values its cell displays. The
 * constructor picks one state by the row's pricing; the state collects payout and prices, and its
 * overrides of isAvailable and setupDisplayContent extend those of ParentState. Changes in the
 * requirement, the player's row, the sale or the advertisement end in checkAvailable, which raises
 * an event if the answer differs from the last. Display values live in the shared _displayContent,
 * which getDataSource has rebuilt before copying it out.
 */
#include "shop/items/ShopItem.h"

#include "core/contexts/Game.h"
#include "core/values/Formatting.h"
#include "data/markup/Expressions.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRow.h"
#include "data/tables/TypeSelect.h"
#include "platform/ads/AdPlacement.h"
#include "shop/purchases/PublishingIAP.h"

#include <cmath>

using namespace engine;

struct ShopItem::ParentState : StateMachine::ParentState<ShopItem> {
    void enter() override {
        // An offer made from a sale has no row, and a row may leave "req_ml" empty; both get an
        // empty list, so _reqML is set for the other methods and for exit.
        const std::string requirement = _m->_type ? _m->_type->getString("req_ml") : "";
        _reqML = MarrowenML::Make(requirement.empty() ? "[]" : requirement);
        _reqML->activateEvents(0);
        _reqML->onProgress.listen(this, [this](const MarrowenML::ML &progressed) {
            checkAvailable();
            _m->onUpdateMML.raise(progressed);
        });
    }
    void exit() override { _reqML->dispose(); }

    virtual void setupDisplayContent() {
        const Value authored = _m->_type ? _m->_type->getJsonDictionary("display_content") : Value();
        // Starts from a fresh copy on every call, so that what show writes neither reaches the
        // row's own content nor survives to the next call.
        _m->_displayContent = authored.map().deepCopy();
        show("payout", _payout ? Value::of(_payout) : Value());
        show("shop_item", Ref<Object>(_m));
    }

    virtual bool isAvailable() {
        const auto &type = _m->_type;
        if (!type)
            return true;
        // -1 means no limit. With a limit of 3 the item is offered at 0, 1 and 2 purchases and no
        // longer at 3.
        const int most = type->getInt("max_buys");
        return type->getInt("active") == 1 && _reqML->canAfford() && (most == -1 || _m->_row->getInt("buys") < most);
    }

    void checkAvailable() {
        // The new value is stored before the event is raised, so a listener that asks available()
        // gets the current answer.
        if (const bool now = isAvailable(); std::exchange(_available, now) != now)
            _m->onUpdateAvailablilty.raise();
    }

    void show(std::string_view key, Value value) { _m->_displayContent.set(key, std::move(value)); }
    void showDiscount(double percent) {
        show("discount", percent > 0);
        show("discountAmount", Helpers::Percent(int(std::lround(percent))));
    }
    void showStorePrice() {
        show("price", _price);
        show("value", _value);
        showDiscount(_discount);
    }

    bool _available = false;
    MarrowenML::Node _payout;
    MarrowenML::Node _reqML;
    std::string _price;
    std::string _value;
    int _discount = 0; // percent
};

struct ShopItem::StateSale : ParentState {
    void enter() override {
        ParentState::enter();
        // For a row, "cost" names the sale. An offer without a row gets its sale from the
        // constructor, which calls with after this has run.
        if (const auto sales = Game::Context<SalePackages>(); sales && _m->_type)
            if (const auto sale = sales->getSpecificSale(_m->_type->getInt("cost")))
                with(sale);
    }

    void with(const std::shared_ptr<SalePackages::Sale> &sale) {
        _sale = sale;
        _payout = sale->payout();
        _price = sale->iapPrice();
        _value = sale->localizedValue();
        _discount = int(sale->discount());
        sale->onUpdateAvailablilty.listen(this, [this](const auto &) { updateSaleAvailable(); });
    }
    void updateSaleAvailable() { checkAvailable(); }

    void setupDisplayContent() override {
        ParentState::setupDisplayContent();
        if (!_sale)
            return;
        // The theme's overrides go in before payout and prices, so that an override with one of
        // those keys can't replace them.
        if (const auto theme = _sale->themeType()) {
            const ValueMap overrides = theme->getJsonDictionary("sprite_overrides").map();
            for (const auto &[key, value] : overrides)
                show(key, value);
        }
        show("payout", Value::of(_payout));
        showStorePrice();
        show("end_time", _sale->endTime());
        show("time_left", _sale->timeLeft());
    }

    bool isAvailable() override { return ParentState::isAvailable() && _sale && _sale->isAvailable(); }

    std::shared_ptr<SalePackages::Sale> _sale;
};

struct ShopItem::StateAdView : ParentState {
    void enter() override {
        ParentState::enter();
        _adRow = TypeSelect::Select("ad_placements", _m->_type->getInt("ad_placement"));
        if (!_adRow)
            return;
        _payout = _adRow->getMML("payout");
        if (AdPlayer::IsReady() && (_placement = AdPlayer::GetPlacement(_adRow->id())))
            _placement->onUpdateAvailable.listen(this, [this] { checkAvailable(); });
    }

    bool isAvailable() override { return ParentState::isAvailable() && _placement && _placement->isAvailable(); }

    std::shared_ptr<TypeRow> _adRow;
    Ref<AdPlacement> _placement;
};

struct ShopItem::StateIAP : ParentState {
    void enter() override {
        ParentState::enter();
        _iap = TypeSelect::Select("iaps", _m->_type->getInt("iap"));
        if (!_iap)
            return;
        _payout = _iap->getMML("payout");
        _price = PublishingIAP::FormattedPrice(_iap->id(), PublishingIAP::PriceType::Charged);
        _value = PublishingIAP::LocalizedValue(_iap->id(), _iap->getFloat("value_usd"));
        _discount = PublishingIAP::DiscountPercent(_iap->id());
    }

    void setupDisplayContent() override {
        ParentState::setupDisplayContent();
        if (!_iap)
            return;
        // A name authored in "display_content" wins over the product's; the description is taken
        // from the product regardless.
        if (!_m->_displayContent.has("name"))
            show("name", _iap->getString("name"));
        show("description", _iap->hasColumn("description") ? _iap->getString("description") : "");
        showStorePrice();
    }

    bool isAvailable() override { return ParentState::isAvailable() && _iap && _iap->getInt("active") == 1; }

    std::shared_ptr<TypeRow> _iap;
};

struct ShopItem::StateMML : ParentState {
    void enter() override {
        ParentState::enter();
        _payout = _m->_type->getMML("payout");
    }

    void setupDisplayContent() override {
        ParentState::setupDisplayContent();
        const ValueMap &content = _m->_displayContent;
        const MarrowenML::Node cost = _m->_type->getMML("cost");
        show("cost", cost ? Value::of(cost) : Value());
        if (const std::string flat = _m->_type->getString("flat"); !flat.empty())
            show("sprite", flat);
        // Must be read before showDiscount runs, which puts a flag under the same key: an authored
        // 25 becomes true, with "25%" as the amount. ParentState has just restored the authored
        // number, so a repeated call works too.
        const bool namesDiscount = content.has("discount");
        if (namesDiscount)
            showDiscount(reading::as<double>(content["discount"]));
        if (const auto value = Helpers::GetMML(content["value"])) {
            show("value", Value::of(value));
            // A cost of 80 against a value of 100 gives 20 percent. Without a cost, or with a
            // value of 0, no discount is shown and nothing is divided by zero.
            if (!namesDiscount)
                showDiscount(cost && value->target() > 0 ? (1 - cost->target() / value->target()) * 100 : 0);
        }
    }
};

ShopItem::ShopItem(int id) : _type(TypeSelect::Select("shop_items", id)) {
    if (!_type)
        return;
    _row = (*Game::Me())["shop_items"]->getOrCreate({id});
    _row->onUpdate.listen(this, [this](const auto &) { checkAvailable(); });
    // The enum's names are the texts of the "pricing" column; an unknown text gets the plain
    // ParentState, which checks the row but adds no price.
    _offeringType = parseEnum<ItemType>(_type->getString("pricing")).value_or(ItemType::None);
    switch (_offeringType) {
    case ItemType::Sale:
        toState<StateSale>();
        break;
    case ItemType::AdView:
        toState<StateAdView>();
        break;
    case ItemType::IAP:
        toState<StateIAP>();
        break;
    case ItemType::MML:
        toState<StateMML>();
        break;
    default:
        toState<ParentState>();
    }
    pricing()->setupDisplayContent();
    checkAvailable();
}

ShopItem::ShopItem(const std::shared_ptr<SalePackages::Sale> &sale) : _offeringType(ItemType::Sale) {
    toState<StateSale>()->with(sale);
    pricing()->setupDisplayContent();
    checkAvailable();
}

ShopItem::~ShopItem() {
    // Done here and not left to the base's destructor, since the states reach into this object's
    // fields, which are gone by then.
    StateMachine::dispose();
}

ShopItem::ParentState *ShopItem::pricing() const {
    // The cast relies on ParentState being the base of whatever state the constructors enter.
    return static_cast<ParentState *>(state().get());
}

bool ShopItem::available() const {
    return pricing() && pricing()->_available;
}

void ShopItem::checkAvailable() {
    if (pricing())
        pricing()->checkAvailable();
}

int ShopItem::priority() const {
    if (_displayContent.has("_priority"))
        return reading::integer(_displayContent["_priority"]);
    if (_type)
        return _type->getInt("priority");
    const auto *ofSale = dynamic_cast<StateSale *>(pricing());
    // Without a row the state was entered by the sale constructor, which has set _sale. An id
    // without a row has no state and gives 0.
    return ofSale ? ofSale->_sale->priority() : 0;
}

TieInDataSource ShopItem::getDataSource() {
    // Rebuilt for each call, because values such as "time_left" are snapshots.
    if (pricing())
        pricing()->setupDisplayContent();
    TieInDataSource data(_displayContent);
    data.setTypeRow(_type); // `addTypeRow` would put the row's own content in place of this one
    return data;
}
