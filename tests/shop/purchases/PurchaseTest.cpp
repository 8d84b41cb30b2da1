// Whatever cuts a purchase short: what was paid is granted exactly once, and nothing else is.
#include "core/config/Config.h"
#include "engine/net/Network.h"
#include "shop/purchases/PublishingIAP.h"
#include "tests/support/StagedGameTest.h"

using namespace engine;
using Ending = Checkout::Ending;

namespace {

// The regular player starts with 120 gems, and product 1 adds 50 to them.
constexpr int product = 1, gemsOfProduct = 50, gemsAtFirst = 120;

// Writes down the callbacks as words in the order in which they come, so that one string
// comparison checks order, number and absence at once. "end" has no space after it: a finished
// purchase reads "began failed end", and one that still hangs reads "began ".
struct Listener : PublishingIAP::IIAPDelegate {
    void onFailedToInitialize() override { heard += "closed "; }
    void onInvalidProduct() override { heard += "invalid "; }
    void onNotInitialized() override { heard += "early "; }
    void onProductNotAvailable() override { heard += "unavailable "; }
    void onTranscationAlreadyInProgress() override { heard += "busy "; }
    void onTranscationBegan() override { heard += "began "; }
    void onTranscationSuccess() override { heard += "paid "; }
    void onServerProcessingBegan() override { heard += "sent "; }
    void onTranscationEnd() override { heard += "end"; }
    void onTransactionFailed(const std::string &) override { heard += "failed "; }
    void onTransactionPending() override { heard += "pending "; }
    void onServerSuccess(const ServerRequest::Ref &, const PublishingIAP::PurchaseEvent &) override {
        heard += "granted ";
    }
    void onServerFailed(const ServerRequest::Ref &) override { heard += "refused "; }

    std::string heard;
};

// What happens to a command.
enum class Trouble { None, Refused, Lost, AnswerLost };

class PurchaseTest : public StagedGameTest {
protected:
    // The options must begin with the platform's name, because they are put right behind
    // --platform. More may follow, as in "GooglePlay --store deferred".
    void start(const std::string &options) {
        perform("options --template dev/gallery --player regular --platform " + options);
        stage.run();
    }
    // Puts a handler in front of the server that was in place at the time of the call, and hands
    // on to it whatever isn't meant. The handler keeps its own copies of command and trouble but
    // reads isTroubled through the fixture at each request, so a test can end the trouble while a
    // purchase is under way.
    void disturb(const std::string &command, Trouble trouble) {
        Network::serve(Config::HostName,
                       [=, this, server = *Network::server(Config::HostName)](const HttpMessage &request) {
                           // A command is found by a part of its name, so "IAP" also matches
                           // IAPInitiate, IAPProcess2 and IAPAbort. The request is disturbed as a
                           // whole, with whatever else it carries.
                           const bool isMeant = std::ranges::any_of(request.fields, [&](const HttpField &field) {
                               return field.content.find(command) != std::string::npos;
                           });
                           if (!isMeant || !isTroubled || trouble == Trouble::None)
                               return server(request);
                           // The server doesn't see the command at all, but the game gets a proper
                           // answer that says no.
                           if (trouble == Trouble::Refused)
                               return HttpAnswer{.content = R"({"code": 0, "batches": [{"code": 0}]})"};
                           // The server does its work and only its answer is dropped. To the game
                           // this looks just like Lost, which is why repeating a command must not
                           // grant twice.
                           if (trouble == Trouble::AnswerLost)
                               server(request);
                           return HttpAnswer{.status = 503, .content = {}};
                       });
    }
    static std::shared_ptr<Listener> buy(int typeId = product) {
        const auto listener = std::make_shared<Listener>();
        PublishingIAP::Purchase(typeId, listener);
        return listener;
    }
    static Checkout &checkout() { return Service<Checkout>::get(); }
    // Counts from the start of the game and not from the last check: after two purchases it
    // expects 120 + 2 * 50 = 220. The number on the screen must agree with the balance.
    void expectGranted(int purchases) {
        EXPECT_EQ(held("currencies", "1"), gemsAtFirst + purchases * gemsOfProduct);
        EXPECT_EQ(shown(1), held("currencies", "1"));
    }

    bool isTroubled = true;
};

// One way to cut a purchase short: how the store's checkout ends, which command is disturbed and
// how, what the listener has heard before the kill, and whether a store has taken, or will still
// take, the money.
struct Interruption {
    const char *name;
    Ending ending;
    const char *command;
    Trouble trouble;
    const char *heard; // until then
    bool isPaid;
};
// When the announcement fails, the store hasn't been asked for money yet, so nothing may be
// granted. From the proof on the money is gone, and the gems must come even if the listener never
// hears of them.
constexpr Interruption interruptions[] = {
    {"none", Ending::Paid, "IAP", Trouble::None, "began paid sent granted end", true},
    {"announcementRefused", Ending::Paid, "IAPInitiate", Trouble::Refused, "began failed end", false},
    {"announcementLost", Ending::Paid, "IAPInitiate", Trouble::Lost, "began ", false},
    {"announcementUnanswered", Ending::Paid, "IAPInitiate", Trouble::AnswerLost, "began ", false},
    {"cancelled", Ending::Cancelled, "IAP", Trouble::None, "began failed end", false},
    {"declined", Ending::Declined, "IAPAbort", Trouble::Refused, "began failed end", false},
    {"deferred", Ending::Deferred, "IAP", Trouble::None, "began pending end", true},
    {"storeSilent", Ending::Silent, "IAP", Trouble::None, "began ", true},
    {"proofRefused", Ending::Paid, "IAPProcess2", Trouble::Refused, "began paid sent refused end", true},
    {"proofLost", Ending::Paid, "IAPProcess2", Trouble::Lost, "began paid sent ", true},
    {"proofUnanswered", Ending::Paid, "IAPProcess2", Trouble::AnswerLost, "began paid sent ", true},
};

// The parameter is the platform's name. "Dev" is the one without a store.
class InterruptedPurchaseTest : public PurchaseTest, public testing::WithParamInterface<const char *> {};

// All interruptions on one device, each followed by a kill, so that none may leave anything behind for the next.
TEST_P(InterruptedPurchaseTest, GrantsWhatWasPaidByTheNextStart) {
    const bool hasStore = GetParam() != std::string("Dev");
    start(GetParam());
    int granted = 0;
    for (const Interruption &interruption : interruptions) {
        SCOPED_TRACE(interruption.name);
        // Only a store can cancel, decline, defer or stay silent.
        if (!hasStore && interruption.ending != Ending::Paid)
            continue;
        checkout().ending = interruption.ending;
        disturb(interruption.command, interruption.trouble);
        // The second try comes while the first is still running. It must be turned away with "busy
        // " alone, and must neither disturb the first nor be charged.
        const auto first = buy(), second = buy();
        perform("wait 1.5");
        EXPECT_EQ(first->heard, interruption.heard);
        EXPECT_EQ(second->heard, "busy ");

        perform("restart killed; wait 1");
        // Without a store nothing is paid, and a purchase counts once it has reached the server.
        granted += interruption.isPaid &&
                   (hasStore || interruption.trouble == Trouble::None || interruption.trouble == Trouble::AnswerLost);
        // With a store, six of the eleven interruptions are paid, so the last check expects 120 +
        // 6 * 50 = 420 gems. On Dev only "none" and "proofUnanswered" count, which makes 220.
        expectGranted(granted);
        EXPECT_EQ(checkout().payments(), hasStore ? granted : 0);
        // A payment left here would be delivered in a later round and spoil its count.
        EXPECT_TRUE(checkout().undelivered().empty());
    }
}

TEST_P(InterruptedPurchaseTest, GoesOnWhenTheNetworkIsBack) {
    start(GetParam());
    // The server grants the gems at the first proof, but the game doesn't learn of it and has to
    // send the proof again.
    disturb("IAPProcess2", Trouble::AnswerLost);
    const auto purchase = buy();
    perform("wait 1.5");
    isTroubled = false;
    perform("wait 6");
    EXPECT_EQ(purchase->heard, "began paid sent granted end");
    // One grant, although the server has had the proof more than once. The next purchase must then
    // count as a new one and not be taken for another repetition.
    expectGranted(1);
    buy();
    perform("wait 2");
    expectGranted(2);
}

INSTANTIATE_TEST_SUITE_P(Stores, InterruptedPurchaseTest,
                         testing::Values("GooglePlay", "AppleAppStore", "AmazonApps", "FacebookCanvas", "Dev"),
                         [](const auto &store) { return std::string(store.param); });

TEST_F(PurchaseTest, KeepsALatePaymentApartFromThePurchaseOfAnotherProduct) {
    for (const char *platform : {"GooglePlay", "FacebookCanvas"}) {
        // Starting again also resets the player, so the counts below hold for one platform at a
        // time.
        start(platform);
        checkout().ending = Ending::Deferred;
        checkout().secondsDeferred = 2;
        buy();
        perform("wait 1.5");
        checkout().ending = Ending::Cancelled;
        // The second checkout begins after 1.5 seconds and takes 3, so the payment deferred by 2
        // seconds arrives while product 11 is still being bought. It must be booked to product 1
        // all the same.
        checkout().seconds = 3;
        const auto other = buy(11);
        perform("wait 5");
        EXPECT_EQ(other->heard, "began failed end");
        expectGranted(1);
        EXPECT_EQ(held("iaps", "11", "buys"), 0);
    }
}

TEST_F(PurchaseTest, NeitherGrantsNorChargesForASecondTryWhileAPaymentIsDeferred) {
    for (const char *platform : {"GooglePlay", "FacebookCanvas"}) {
        start(platform + std::string(" --store deferred"));
        buy();
        // From now on the store would take money at once, so a second charge would show up in
        // payments().
        perform("wait 1.5; store paid");
        const auto second = buy();
        perform("wait 3");
        EXPECT_EQ(second->heard, "began pending end");
        expectGranted(0);
        // 32.5 seconds after the first try the deferred payment has come in. Two tries have led to
        // one payment and one grant.
        perform("wait 28");
        expectGranted(1);
        EXPECT_EQ(checkout().payments(), 1);
    }
}

TEST_F(PurchaseTest, TellsOfAPaymentThatTheStoreBringsLater) {
    start("GooglePlay --store deferred");
    int gems = 0;
    // The balance is read inside the callback and not after the wait, so a callback that comes
    // before the gems fails the test. One that never comes leaves 0.
    PublishingIAP::OnPurchaseRestored() = [&](const auto &) { gems = shown(1); };
    buy();
    perform("wait 32");
    EXPECT_EQ(gems, gemsAtFirst + gemsOfProduct) << "they have arrived by then";
}

TEST_F(PurchaseTest, DoesNotChargeAgainForWhatTheServerRefused) {
    for (const char *platform : {"GooglePlay", "FacebookCanvas"}) {
        start(platform);
        buy();
        perform("wait 0.3; network refusing; wait 3; network good");
        buy();
        perform("wait 0.5");
        expectGranted(1);
        buy(); // at once, and a purchase of its own
        perform("wait 65");
        expectGranted(2);
        // Three tries but two payments: the second try delivers what the first had paid for, and
        // only the third is charged anew.
        EXPECT_EQ(checkout().payments(), 2);
    }
}

TEST_F(PurchaseTest, RestoresFromApplesStoreOnRequest) {
    start("AppleAppStore");
    disturb("IAPProcess2", Trouble::Refused);
    buy();
    perform("wait 2");
    std::vector<bool> answers;
    for (int times = 0; times < 2; ++times)
        PublishingIAP::RestoreIOS([&](bool restored) { answers.push_back(restored); });
    perform("wait 1");
    // The busy answer comes at once and so stands first, before the answer to the request that was
    // made earlier.
    EXPECT_EQ(answers, (std::vector{false, true})); // the second request finds the service busy
    // IAPProcess2 is still being refused at this point, so the restored payment has to reach the
    // server by a request without that name.
    expectGranted(1);
    EXPECT_TRUE(checkout().undelivered().empty());
}

TEST_F(PurchaseTest, GivesUpOnASilentStoreAndDoesNotChargeAgain) {
    start("AmazonApps --store silent");
    const auto first = buy();
    perform("wait 122; store paid");
    // After two minutes without a word from the store the purchase ends as pending and not as
    // failed, since the money may have been taken. The next try finds that payment and delivers
    // it.
    EXPECT_EQ(first->heard, "began pending end");
    const auto second = buy();
    perform("wait 2");
    EXPECT_EQ(second->heard, "began paid sent granted end");
    expectGranted(1);
    EXPECT_EQ(checkout().payments(), 1);
}

TEST_F(PurchaseTest, RefusesAtOnceWhatTheStoreCannotSell) {
    start("GooglePlay --store closed");
    // Read without any wait: these refusals come before Purchase returns, with neither "began" nor
    // "end".
    EXPECT_EQ(buy()->heard, "closed ");
    start("GooglePlay");
    EXPECT_EQ(buy(999)->heard, "invalid ");
    Service<Store>::get().products[0].isAvailable = false;
    EXPECT_EQ(buy()->heard, "unavailable ");
}

TEST_F(PurchaseTest, WritesPricesInTheStoresCurrency) {
    using enum PublishingIAP::PriceType;
    start("Dev");
    EXPECT_EQ(PublishingIAP::FormattedPrice(2, Charged), "$4.99 USD");
    EXPECT_EQ(PublishingIAP::FormattedPrice(2, Value), "$5.49 USD");
    EXPECT_EQ(PublishingIAP::DiscountPercent(102), 50);
    // An unknown product has no discount, rather than being an error.
    EXPECT_EQ(PublishingIAP::DiscountPercent(999), 0);

    start("AmazonApps");
    // The charged price keeps the store's own text and adds the currency's code, with "CDN$"
    // shortened to "$". The value of ten dollars is converted at the rate of the first product, 10
    // * 1.98 / 0.99 = 20.00, and its symbol stands on the same side as in the store's text.
    const struct {
        const char *text, *currency;
        double price;
        const char *charged, *tenDollars;
    } cases[] = {{"CDN$ 1.98", "CAD", 1.98, "$ 1.98 CAD", "$ 20.00 CAD"},
                 {"0,99 €", "EUR", 0.99, "0,99 € EUR", "10.00 € EUR"},
                 {"USD0.99", "USD", 0.99, "USD0.99 USD", "10.00 USD"}};
    for (const auto &one : cases) {
        Service<Store>::get().products[0] = {"1", "gems", one.price, one.currency, one.text};
        EXPECT_EQ(PublishingIAP::FormattedPrice(product, Charged), one.charged);
        EXPECT_EQ(PublishingIAP::LocalizedValue(product, 10), one.tenDollars);
    }
}

} // namespace
