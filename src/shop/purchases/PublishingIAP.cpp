/*
 * Takes one real-money purchase at a time from the shop to the server, as a state machine.
 * `purchase` checks that the service is ready, stores the order and enters StateBuying, which
 * announces it to the server, has the payment taken and hands the proof to StateServerProcessing;
 * `end` tells the delegate and returns to StateReady. Payments that no purchase awaits gather in
 * `_waiting` and go through StateRestoreNative one by one when the service is ready. The states
 * share the order's fields in the service, so these must be set before StateBuying is entered.
 */
#include "shop/purchases/PublishingIAP.h"

#include "core/config/Config.h"
#include "core/config/Settings.h"
#include "core/reporting/BigData.h"
#include "core/reporting/ErrorReporting.h"
#include "core/reporting/Logging.h"
#include "core/reporting/MarketingEvents.h"
#include "core/time/ServerTime.h"
#include "data/rows/Marrowen.h"
#include "data/tables/TypeSelect.h"
#include "engine/services/SocialNetwork.h"
#include "engine/value/Json.h"
#include "platform/analytics/AnalyticsManager.h"
#include "server/commands/PriceCheck.h"
#include "server/commands/catalogue/ShopCommands.h"
#include "shop/purchases/StoreProducts.h"
#include "shop/purchases/WebPayments.h"

using namespace engine;

namespace {

constexpr float secondsToPay = 120; // then the player gets the shop back, and a payment that still comes is restored
constexpr const char *transactionError = "Transaction Error";

Static<std::unique_ptr<PublishingIAP>> singleton;
Static<std::function<void()>> InitCallback;
Static<ServerRequest::Callback> onPurchaseRestored;

Store &store() {
    return Service<Store>::get();
}

bool isWeb() {
    return Config::DistributionPlatform() == DistributionPlatform::FacebookCanvas;
}

void logStep(std::string_view step, ValueMap data = {}) {
    Helpers::BigDataLog(BigData::Log_type::QA, "purchasing", step, std::move(data));
}

void logRevenue(const Store::Product &purchase) {
    Helpers::AttributionRevenueEvent(purchase.price, purchase.currency, purchase.transactionId);
}

std::string fakeReceipt() {
    return json::encode(ValueMap{{"Store", "fake"},
                                 {"TransactionID", "DEV::" + std::to_string(ServerTime::get())},
                                 {"Payload", ValueMap{{"this", "is a fake receipt"}}}});
}

} // namespace

// --- States ---

struct PublishingIAP::StateReady : State {};
struct PublishingIAP::StateInitializeFailed : State {};

// Leaves for StateReady at once where no mobile store is used; otherwise the store's `onReady` or
// `onUnavailable` decides. Without the table `iaps` it stays here, so purchases are answered with
// `onNotInitialized`, though the callback has run.
struct PublishingIAP::StateInitializing : ParentState<PublishingIAP> {
    void enter() override {
        if (!IsStoreMobilePlatform()) {
            if (isWeb())
                WebPayments::Start();
            toState<StateReady>();
        } else if (TypeSelect::Exists("iaps")) {
            _m->listenToStore();
            store().start(std::string(enumName(Config::DistributionPlatform())), StoreProducts::Wanted());
        } else {
            finish(); // there is nothing to buy, and the start goes on
        }
    }
    void exit() override { finish(); }
    static void finish() {
        if (const auto callback = std::exchange(*InitCallback, nullptr))
            guarded(callback);
    }
};

// Sends the proof of payment to the server and tells the delegate the outcome. `_args` is set for
// a store payment, `_webResult` for one on the web, and neither for the fake receipt; later steps
// go by which of them is there.
struct PublishingIAP::StateServerProcessing : ParentState<PublishingIAP> {
    void storeIAP(const Store::Product &purchase) {
        _args = purchase;
        send(purchase.receipt);
    }
    void facebookIAP(const ValueMap &result) {
        _webResult = result;
        send(WebPayments::Proof(result));
    }
    void devIAP() { send(fakeReceipt()); }

    void send(const std::string &proof) {
        logStep("onStateServerProcessEnter");
        if (!Marrowen::UsesAuthority(Marrowen::AuthorityType::Server))
            return _m->end();
        _m->_purchaseDelegate.tell(&IIAPDelegate::onServerProcessingBegan);
        ServerBase::IAPProcess2(
            proof, _m->_typeId, _m->_logId,
            [this, kept = shared_from_this()](const ServerRequest::Ref &request) {
                // Whatever throws in there, `end` must still run, or the service would stay busy
                // and refuse each later purchase.
                guarded([&] { afterServerProcess(request); });
                _m->end();
            },
            _m->_processData);
    }

    void afterServerProcess(const ServerRequest::Ref &request) const {
        const int typeId = _m->_typeId;
        const bool granted = request->succeeded();
        logStep("2", {{"iap_id", typeId}});
        // The store hears that the purchase is settled only after the server has granted it; a
        // refused one stays unconfirmed, as in the restoring states.
        if (granted && _args)
            store().confirm(*_args);
        if (granted && _webResult)
            WebPayments::Confirm(*_webResult);
        logStep("3", {{"iap_id", typeId}});
        if (!_m->_purchaseDelegate)
            ErrorReporting::ErrorOccured("IAP Error: Purchase Delegate is null.", LogLevel::Error, granted ? -2 : -3);
        if (!granted)
            return _m->_purchaseDelegate.tell(&IIAPDelegate::onServerFailed, request);

        logStep("4", {{"iap_id", typeId}});
        if (_args && Config::HardwarePlatform() != HardwarePlatform::Editor)
            AnalyticsManager::LogEvent(
                "purchase", {{"iap_id", typeId}, {"currencyCode", _args->currency}, {"price", _args->price}});
        _m->_purchaseDelegate.tell(&IIAPDelegate::onServerSuccess, request, _args);
        if (_args && Helpers::settingInt("log_purchase_fb", 1) == 1)
            Service<SocialNetwork>::get().logPurchase(_args->price, _args->currency,
                                                      {{"typeId", typeId}, {"product", _args->storeId}});
    }

    PurchaseEvent _args;
    std::optional<ValueMap> _webResult;
};

// Runs from the order to the payment: `initBuy` announces the purchase, `afterInit` keeps its log
// id, and `buyProduct` asks for the money. `_isPaying` is true just while an answer to the payment
// counts; `paid`, `pending` and `abort` each clear it, so the first of them decides.
struct PublishingIAP::StateBuying : ParentState<PublishingIAP> {
    void enter() override {
        logStep("onStateBuyingEnter");
        _m->_purchaseDelegate.tell(&IIAPDelegate::onTranscationBegan);
        initBuy();
    }

    void initBuy() {
        ServerBase::IAPInitiate(_m->_typeId, _m->_purchaseData,
                                [this, kept = shared_from_this()](const auto &request) { afterInit(*request); });
    }

    void afterInit(const ServerRequest &request) {
        if (!request.succeeded())
            return abort(PriceCheck::hasChanged(request) ? OfferHasChanged : transactionError);
        _m->_logId = int(request.parsed()["logId"].integer());
        buyProduct();
    }

    void buyProduct() {
        if (!IsStoreMobilePlatform() && !isWeb())
            return paid()->devIAP();
        // Set before the store is asked, so that an answer given during the call already counts.
        _isPaying = true;
        // If the payment is decided sooner, `pending` finds `_isPaying` cleared and does nothing.
        // If it comes later, `awaits` says no and `processPurchase` puts it in `_waiting`.
        after(secondsToPay, this, [this] { pending(); });
        if (isWeb())
            WebPayments::Pay(_m->_typeId, this, [this](const ValueMap &result) { facebookCallback(result); });
        else
            store().buy(_m->_product->id);
    }

    // Whether what the store says of that product is the answer to this purchase.
    bool awaits(const std::string &productId) const { return _isPaying && _m->_product->id == productId; }

    void onPurchaseFailed(const std::string &reason) {
        _m->reportPurchaseError(reason);
        abort(reason);
    }

    void facebookCallback(const ValueMap &result) {
        if (!_isPaying)
            return;
        if (result.has("error_code")) {
            _m->reportPurchaseError("facebook");
            abort(result["error_code"].integer() == WebPayments::cancelled ? UserCancelled : transactionError);
        } else if (result["status"].text() == "completed") {
            paid()->facebookIAP(result);
        } else {
            // Neither an error nor completed: the money may still come, so the delegate isn't told
            // that it failed.
            pending();
        }
    }

    // The caller must hand the proof to the returned state at once, since entering it sends
    // nothing by itself.
    std::shared_ptr<StateServerProcessing> paid() {
        _isPaying = false;
        _m->_purchaseDelegate.tell(&IIAPDelegate::onTranscationSuccess);
        return toState<StateServerProcessing>();
    }

    void pending() {
        // Both the timer and the store's deferral come here; the second finds the flag cleared and
        // leaves the service alone.
        if (!std::exchange(_isPaying, false))
            return;
        _m->_purchaseDelegate.tell(&IIAPDelegate::onTransactionPending);
        _m->end();
    }

    void abort(std::string_view reason) {
        _isPaying = false;
        // Taken out of the service so that `end`, which runs at the server's answer, has nobody
        // left to tell and `onTranscationEnd` comes once.
        const auto purchaseDelegate = std::exchange(_m->_purchaseDelegate, {});
        purchaseDelegate.tell(&IIAPDelegate::onTransactionFailed, std::string(reason));
        purchaseDelegate.tell(&IIAPDelegate::onTranscationEnd);
        // The service stays in StateBuying until this is answered, so a new purchase meanwhile is
        // refused as in progress. When the announcement itself failed, the log id is still 0.
        ServerBase::IAPAbort(_m->_typeId, _m->_logId, [service = _m](const auto &) { service->end(); });
    }

    bool _isPaying = false;
};

// Sends a payment that no running purchase awaited, for example one that arrived after the time
// was up or while the service was starting, and confirms it to the store when the server grants
// it. No delegate is involved; `onPurchaseRestored` hears of it.
struct PublishingIAP::StateRestoreNative : ParentState<PublishingIAP> {
    // A purchase that no row names, or that the server refuses, stays with the store.
    void setEvent(const Store::Product &purchase) {
        logStep("onStateRestoreEnter");
        const int typeId = StoreProducts::TypeIdOf(purchase);
        if (typeId == 0 || !Marrowen::UsesAuthority(Marrowen::AuthorityType::Server))
            return _m->end();
        logStep("onStateRestoreComplete");
        _m->_typeId = typeId;
        Helpers::Log("PublishingIAP - Sending IAP to server");
        ServerBase::IAPRestoreNative(purchase.receipt, typeId, [service = _m, purchase](const auto &request) {
            if (request->succeeded()) {
                store().confirm(purchase);
                if (*onPurchaseRestored)
                    guarded([&] { (*onPurchaseRestored)(request); });
            }
            service->end();
        });
        logRevenue(purchase);
    }
};

// Sends the purchases that the store lists for restoring one after another, each answer starting
// the next request. One refusal turns the result to false, but the rest are still sent; an empty
// list gives true.
struct PublishingIAP::StateRestoring : ParentState<PublishingIAP> {
    void restore(std::function<void(bool)> callback) {
        _callback = std::move(callback);
        store().restoreTransactions([this, kept = shared_from_this()](std::vector<Store::Product> purchases) {
            _left = std::move(purchases);
            sendNext();
        });
    }

    void sendNext() {
        if (_left.empty()) {
            // The service has left StateRestoring before the caller hears the result, so the
            // callback doesn't find it there.
            _m->end();
            return _callback(_allGranted);
        }
        const Store::Product purchase = _left.back();
        _left.pop_back();
        ServerBase::IAPRestore(purchase.receipt, StoreProducts::TypeIdOf(purchase),
                               [this, kept = shared_from_this(), purchase](const auto &request) {
                                   if (request->succeeded())
                                       store().confirm(purchase);
                                   else
                                       _allGranted = false;
                                   sendNext();
                               });
    }

    std::function<void(bool)> _callback;
    std::vector<Store::Product> _left;
    bool _allGranted = true;
};

// --- The service ---

void PublishingIAP::Initialize(std::function<void()> callback) {
    if (*singleton)
        return callback();
    *InitCallback = std::move(callback);
    // The callback is stored first because the service enters StateInitializing in here and may
    // leave it at once, which uses the callback up.
    Singleton();
}

PublishingIAP &PublishingIAP::Singleton() {
    // The pointer is set before the first state is entered, so that calls to `Singleton` from
    // there find this service and make no second one.
    if (!*singleton) {
        *singleton = std::make_unique<PublishingIAP>();
        (*singleton)->toState<StateInitializing>();
    }
    return **singleton;
}

bool PublishingIAP::IsStoreMobilePlatform() {
    return !isWeb() && Config::DistributionPlatform() != DistributionPlatform::Dev;
}

bool PublishingIAP::TakesRealMoney() {
    return IsStoreMobilePlatform() && store().takesRealMoney();
}

ServerRequest::Callback &PublishingIAP::OnPurchaseRestored() {
    return *onPurchaseRestored;
}

void PublishingIAP::RestoreIOS(std::function<void(bool)> callback) {
    // Restoring needs StateReady, since it would otherwise cut off a running purchase; the caller
    // then gets false at once.
    if (Config::DistributionPlatform() != DistributionPlatform::AppleAppStore || !Singleton().in<StateReady>())
        return callback(false);
    Singleton().toState<StateRestoring>()->restore(std::move(callback));
}

void PublishingIAP::Purchase(int typeId, Delegate<IIAPDelegate> purchaseDelegate, const Value &purchaseData,
                             ServerData processData) {
    Singleton().purchase(typeId, purchaseDelegate, purchaseData, std::move(processData));
}

void PublishingIAP::purchase(int typeId, const Delegate<IIAPDelegate> &purchaseDelegate, const Value &purchaseData,
                             ServerData processData) {
    // A refused delegate is told once and not stored, so it gets no `onTranscationEnd`, and a
    // purchase that is running keeps its own.
    const auto refuse = [&](std::string_view step, void (IIAPDelegate::*refusal)(), ValueMap data = {}) {
        logStep(step, std::move(data));
        purchaseDelegate.tell(refusal);
    };
    logStep("1", {{"iap_id", typeId}});
    if (in<StateInitializing>())
        return refuse("onNotInitialized", &IIAPDelegate::onNotInitialized);
    if (in<StateInitializeFailed>())
        return refuse("onFailedToInitialize", &IIAPDelegate::onFailedToInitialize);
    if (!in<StateReady>()) {
        const char *busy = in<StateBuying>()          ? "StateBuying"
                           : in<StateRestoreNative>() ? "StateRestoreNative"
                           : in<StateRestoring>()     ? "StateRestoring"
                                                      : "StateServerProcessing";
        return refuse("onTranscationAlreadyInProgress", &IIAPDelegate::onTranscationAlreadyInProgress,
                      {{"Current State", busy}});
    }
    if (IsStoreMobilePlatform()) {
        const Store::Product *product = store().product(std::to_string(typeId));
        if (!product)
            return refuse("onInvalidProduct", &IIAPDelegate::onInvalidProduct);
        if (!product->isAvailable)
            return refuse("onProductNotAvailable", &IIAPDelegate::onProductNotAvailable);
        _product = *product;
    }
    _typeId = typeId;
    // Cleared so that an abort before the server has given a new id doesn't name the last
    // purchase's.
    _logId = 0;
    _purchaseDelegate = purchaseDelegate;
    _purchaseData = purchaseData;
    _processData = std::move(processData);
    // Comes last: entering tells the delegate and sends `_purchaseData` at once.
    toState<StateBuying>();
}

void PublishingIAP::listenToStore() {
    store().onReady.listen(this, [this] {
        Helpers::Log("PublishingIAP - On initialized!");
        // While the service starts no delegate is set, so `end` just makes it ready and begins
        // with payments that the store delivered meanwhile.
        end();
    });
    store().onUnavailable.listen(this, [this](const std::string &reason) {
        Helpers::Log("PublishingIAP - On Init Failed! " + reason);
        toState<StateInitializeFailed>();
    });
    store().onPurchase.listen(this, [this](const Store::Product &purchase) { processPurchase(purchase); });
    store().onFailed.listen(this, [this](const std::string &productId, const std::string &reason) {
        Helpers::Log("PublishingIAP - On purchase initialized!");
        if (const auto buying = in<StateBuying>(); buying && buying->awaits(productId))
            buying->onPurchaseFailed(reason);
    });
    store().onDeferred.listen(this, [this](const std::string &productId) {
        if (const auto buying = in<StateBuying>(); buying && buying->awaits(productId))
            buying->pending();
    });
}

void PublishingIAP::processPurchase(const Store::Product &purchase) {
    Helpers::Log("PublishingIAP - On Process!");
    logStep("onProcessPurchase");
    // If a transaction is delivered again, its earlier copy goes first, so that it isn't sent
    // twice, whether it is now awaited or queued anew.
    std::erase_if(_waiting, [&](const auto &other) { return other.transactionId == purchase.transactionId; });
    if (const auto buying = in<StateBuying>(); buying && buying->awaits(purchase.id)) {
        logStep("onProcessPurchaseComplete");
        buying->paid()->storeIAP(purchase);
        return logRevenue(purchase);
    }
    _waiting.push_back(purchase);
    restoreNext();
}

void PublishingIAP::restoreNext() {
    if (_waiting.empty() || !in<StateReady>())
        return;
    const Store::Product purchase = _waiting.back();
    // Removed before the state changes, since `setEvent` may call `end` at once, which comes back
    // here for the next one.
    _waiting.pop_back();
    toState<StateRestoreNative>()->setEvent(purchase);
}

// Whatever the service was busy with is over.
void PublishingIAP::end() {
    // The delegate is told before StateReady is entered, so a purchase begun inside
    // `onTranscationEnd` is still refused as in progress.
    std::exchange(_purchaseDelegate, {}).tell(&IIAPDelegate::onTranscationEnd);
    toState<StateReady>();
    restoreNext();
}

// Never with the receipt: whoever has that can claim the purchase.
void PublishingIAP::reportPurchaseError(const std::string &reason) const {
    if (reason == UserCancelled)
        AnalyticsManager::LogEvent("purchase_cancelled", {{"iap_id", _typeId}});
    ValueMap data{{"Reason", reason}, {"typeId", _typeId}};
    if (_product)
        data.set("TransactionID", _product->transactionId);
    ErrorReporting::ErrorOccured(transactionError, LogLevel::Error, -1, {}, data);
}
