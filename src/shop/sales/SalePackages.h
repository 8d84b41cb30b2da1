#pragma once

#include "engine/object/Component.h"
#include "shop/purchases/PublishingIAP.h"

class MarrowenML;
class MarrowenMLNode;
class TypeRow;

// The limited offers that the server has for the player. It stands on the context, and asks for them when that opens,
// at most every five minutes; the sales themselves last as long as the process.
//
//     for (const auto &sale : Game::Context<SalePackages>()->activeSalePackagesSorted())
//
// A view that sells one derives from `SaleBuyer`.
class SalePackages : public engine::Component {
    REGISTERED;

public:
    class Sale;
    class SalePackagePurchase;
    using Sales = std::vector<std::shared_ptr<Sale>>;

    // Hears how the purchase of a sale ends: with exactly one of these.
    class IBuySalePackageDelegate {
    public:
        virtual ~IBuySalePackageDelegate() = default;
        virtual void onSaleExpired() = 0;
        virtual void onMaxBuys() = 0; // for now or for good: see `Sale::comesBack`
        virtual void onSuccess(const ServerRequest::Ref &request, const PublishingIAP::PurchaseEvent &args) = 0;
        virtual void onFail() = 0; // the player is told why
        virtual void onCannotAffordMML(const std::shared_ptr<MarrowenML> &cost) = 0;
    };

    // Whether a package was paid for and not delivered.
    static bool hasRecoverablePackage();

    // Hands over `salePackages` as soon as they are known.
    void getPackages(std::function<void(const Sales &)> callback);
    Sales salePackages() const;       // all that haven't expired, also those still to come
    Sales activeSalePackages() const; // those that are available now
    Sales salePackagesSorted() const;
    Sales activeSalePackagesSorted() const;
    static bool sortPriority(const std::shared_ptr<Sale> &x, const std::shared_ptr<Sale> &y); // whether x comes first
    std::shared_ptr<Sale> getSpecificSale(int saleId) const;                                  // or null

    void buy(int id, Delegate<IBuySalePackageDelegate> buyDelegate, const engine::ValueMap &purchaseData = {},
             ServerData processData = {}) const;

    void created() override;

private:
    void finishWaiting();

    bool _waitingForPackages = true;
    std::vector<std::function<void(const Sales &)>> _waitCallbacks;
};

// One limited offer: a payout for a price, from a start to an end, so many times. Times are the server's, in seconds.
class SalePackages::Sale : public std::enable_shared_from_this<Sale> {
public:
    // The rows of "sale_package_themes" that the game knows by number.
    enum Theme { Starter = 1, Daily = 2, Night = 3, Christmas = 4 };

    explicit Sale(engine::ValueMap definition);
    ~Sale();
    // From now on availability follows the player's rows.
    void activateListeners();
    // Asks for its present terms, which may have changed; no other sale that is known takes new ones.
    void renew();

    const engine::ValueMap &definition() const { return _definition; }
    int id() const { return number("id"); }
    int priority() const { return number("priority"); } // lower comes first
    int theme() const { return number("theme"); }
    std::shared_ptr<TypeRow> themeType() const; // or null
    int cooldown() const { return number("cooldown"); }
    int startTime() const { return number("start_time"); }
    int endTime() const { return number("end_time"); } // -1 for never
    int maxBuys() const { return number("max_buys"); } // -1 for any number
    const std::shared_ptr<MarrowenMLNode> &visibleReq() const { return _visibleReq; }
    std::shared_ptr<MarrowenMLNode> payout() const;

    int timeLeft() const; // -1 without an end
    bool ended() const;
    static int coolDownTime(); // for so long after its end a sale can still be bought
    bool expired() const;      // that time is over too
    bool isBoughtOut() const;
    bool isCoolingDown() const; // the player has bought it too recently
    int coolDownLeft() const;   // seconds; never below 0
    bool isOver() const;        // its time has ended, or the player no longer meets its condition
    bool comesBack() const;     // once it has cooled down
    // Raises the event when the answer has changed. Time alone raises nothing.
    bool isAvailable();
    engine::Event<std::shared_ptr<Sale>> onUpdateAvailablilty;
    engine::Event<> onNewDefinition; // for whoever shows it

    std::shared_ptr<MarrowenMLNode> cost() const; // in the game's money; empty for a sale that costs real money

    // For a sale that costs real money.
    bool isIAP() const { return _definition["pricing"].text() == "IAP"; }
    int costId() const { return isIAP() ? number("cost") : 0; } // its row of "iaps"
    float price() const;                                        // in dollars
    float discount() const;                                     // in whole percent
    std::string discountText() const;                           // "75%"
    std::string iapPrice() const;
    std::string iapValue() const; // the price that is crossed out, which ends in 99 cents
    std::string localizedValue() const;

private:
    void setDefinition(engine::ValueMap definition);
    void followCondition();
    int number(std::string_view key) const;
    int ownNumber(std::string_view column) const; // of the player's row
    float value() const;
    void updateDefinition();

    engine::ValueMap _definition;
    std::shared_ptr<MarrowenMLNode> _visibleReq;
    bool _active = false;
};
