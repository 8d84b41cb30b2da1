#pragma once

#include "core/states/StateMachine.h"
#include "engine/services/Store.h"
#include "server/requests/ServerRequest.h"
#include "shop/purchases/Delegate.h"

// The one way to buy with real money: a row of the table "iaps", one purchase at a time. It announces the purchase to
// the game server, lets the player pay as the distribution has it, and takes the proof to the server, which grants.
//
//     PublishingIAP::Purchase(id, std::make_shared<MyPurchase>(…)); // derived from `ExplainedPurchase`
//
// A payment is confirmed to the store only after the server has granted it, and the server grants each payment once.
// So whatever cuts a purchase short, the store delivers it again at the next start, and it is granted then, unseen.
class PublishingIAP : public StateMachine {
public:
    enum class PriceType { Charged, Value }; // what the player pays; what the offer is said to be worth
    // What the store delivered; empty for web payments and in development builds.
    using PurchaseEvent = std::optional<engine::Store::Product>;

    // Hears how one purchase goes.
    class IIAPDelegate {
    public:
        virtual ~IIAPDelegate() = default;

        // Refused at once, with one of these and nothing more.
        virtual void onFailedToInitialize() = 0;
        virtual void onInvalidProduct() = 0;
        virtual void onNotInitialized() = 0;
        virtual void onProductNotAvailable() = 0;
        virtual void onTranscationAlreadyInProgress() = 0;

        // Otherwise it begins, has one of the four outcomes below, and ends.
        virtual void onTranscationBegan() {}
        virtual void onTranscationSuccess() {} // paid, and not yet granted
        virtual void onServerProcessingBegan() {}
        virtual void onTranscationEnd() {}

        virtual void onTransactionFailed(const std::string &reason) = 0; // nothing was charged
        virtual void onTransactionPending() = 0;                         // granted later, if it is paid
        virtual void onServerSuccess(const ServerRequest::Ref &request, const PurchaseEvent &args) = 0;
        virtual void onServerFailed(const ServerRequest::Ref &request) = 0; // paid; it is tried again later
    };
    // Reasons.
    static constexpr std::string_view UserCancelled = "UserCancelled";
    static constexpr std::string_view OfferHasChanged = "OfferHasChanged"; // see `PriceCheck`

    // Registers the products with the store. The callback runs when that has worked or failed.
    static void Initialize(std::function<void()> callback);
    static PublishingIAP &Singleton();
    static bool IsStoreMobilePlatform();
    static bool TakesRealMoney();

    // The purchase data goes along with the announcement, the process data with the proof.
    static void Purchase(int typeId, Delegate<IIAPDelegate> purchaseDelegate, const engine::Value &purchaseData = {},
                         ServerData processData = {});

    // "$4.99 USD", in the store's currency where that is known.
    static std::string FormattedPrice(int typeId, PriceType priceType);
    // The same for another amount of dollars, at the rate of that product.
    static std::string LocalizedValue(int typeId, float valueUSD);
    static int DiscountPercent(int typeId);
    static double LocalCurrencyPrice(int typeId); // in dollars where the store's price isn't known

    // Asks Apple's store for earlier purchases and takes them to the server. The callback hears whether all of them
    // are granted by now; false at once on other stores, and while the service is busy.
    static void RestoreIOS(std::function<void(bool)> callback);

    // The server has accepted a purchase that the store delivered by itself.
    static ServerRequest::Callback &OnPurchaseRestored();

private:
    struct StateInitializing;
    struct StateReady;
    struct StateInitializeFailed;
    struct StateBuying;
    struct StateServerProcessing;
    struct StateRestoreNative;
    struct StateRestoring;

    template <class T> std::shared_ptr<T> in() const { return std::dynamic_pointer_cast<T>(state()); }
    void listenToStore();
    void purchase(int typeId, const Delegate<IIAPDelegate> &purchaseDelegate, const engine::Value &purchaseData,
                  ServerData processData);
    void processPurchase(const engine::Store::Product &purchase);
    void restoreNext();
    void reportPurchaseError(const std::string &reason) const;
    void end();

    // Of the present purchase, or the last.
    int _typeId = 0;
    int _logId = 0; // the server's number for it
    PurchaseEvent _product;
    Delegate<IIAPDelegate> _purchaseDelegate;
    engine::Value _purchaseData;
    ServerData _processData;

    std::vector<engine::Store::Product> _waiting; // delivered by the store, and not yet sent to the server
};
