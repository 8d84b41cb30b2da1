/*
 * Exercises the services that simulate sign-in, advertising, sharing and payment. They answer
 * through callbacks in a later frame, so a test asks, lets time pass and then looks at what was
 * noted. An ending chosen beforehand decides how an ad or a checkout turns out. Payments are kept
 * on disk until they are delivered, and a fresh Checkout stands for the next start because it
 * reads them from there.
 */
#include "engine/services/AdvertisingId.h"
#include "engine/services/AppleSignIn.h"
#include "engine/services/Attribution.h"
#include "engine/services/Haptics.h"
#include "engine/services/HostPage.h"
#include "engine/services/PhotoGallery.h"
#include "engine/services/PlatformUser.h"
#include "engine/services/PushMessages.h"
#include "engine/services/ShareSheet.h"
#include "engine/services/SocialNetwork.h"
#include "engine/services/Store.h"
#include "engine/services/UsageAnalytics.h"
#include "engine/services/VideoAds.h"
#include "tests/support/EngineTest.h"
#include "tests/support/RefusingDisk.h"

using namespace engine;

class ServicesTest : public EngineTest {};

// The start-up waits for them without a limit: one that stays silent would hold it for ever.
TEST_F(ServicesTest, StandInsAlwaysAnswerInALaterFrame) {
    int answers = 0;
    // Takes arguments of any number and type, so that one counter serves all the callbacks.
    const auto count = [&](auto &&...) { ++answers; };
    auto &network = Service<SocialNetwork>::get();
    network.logIn({"email"}, nobody, count);
    network.call("GET", "/me", nobody, count);
    network.request("", {"1"}, "", "", nobody, count);
    network.share("", "", nobody, count);
    network.appLink(nobody, count);
    network.deferredAppLink(nobody, count);
    Service<PlatformUser>::get().signIn(nobody, count);
    Service<AppleSignIn>::get().logIn(nobody, count);
    Service<AppleSignIn>::get().state("x", nobody, count);
    Service<AdvertisingId>::get().ask(nobody, count);
    Service<PushMessages>::get().askPermission(nobody, count);
    Service<UsageAnalytics>::get().privacyPage(nobody, count);
    Service<PhotoGallery>::get().pick("", nobody, count);
    Service<VideoAds>::get().start("", nobody, count);
    // This answer comes as an event, so the listener has to be there before start.
    Service<Attribution>::get().onTracked.listen(nobody, count);
    Service<Attribution>::get().start("");
    // None may answer within the call itself. One frame later there are 15: fourteen callbacks and
    // the event.
    EXPECT_EQ(answers, 0);
    frame();
    EXPECT_EQ(answers, 15);
    EXPECT_FALSE(network.isLoggedIn());
    // The sign < is written as a code, so that the text can't close the script element it is put
    // into.
    EXPECT_EQ(HostPage::quote("\"</script>"), "\"\\\"\\u003c/script>\"");
}

TEST_F(ServicesTest, AdsAndPurchasesFollowTheirScript) {
    std::vector<std::string> events;
    auto &ads = Service<VideoAds>::get();
    ads.onRewarded.listen(nobody, [&](const std::string &unit) { events.push_back("rewarded " + unit); });
    ads.onHidden.listen(nobody, [&](const std::string &unit) { events.push_back("hidden " + unit); });
    ads.load("u");
    frame();
    ASSERT_TRUE(ads.isReady("u"));
    ads.show("u", "default");
    // Showing an ad uses it up at once, not only when it ends.
    EXPECT_FALSE(ads.isReady("u"));
    play(1.5);
    ads.ending = VideoAds::Ending::Hidden;
    ads.show("u", "default");
    play(1.5);
    // The first ad gives its reward and is then hidden. The second is broken off, so it is only
    // hidden.
    EXPECT_EQ(events, (std::vector<std::string>{"rewarded u", "hidden u", "hidden u"}));

    events.clear();
    auto &store = Service<Store>::get();
    auto &checkout = Service<Checkout>::get();
    Store::Product bought;
    // Keeps the product for the confirmation below and notes its id in the same step.
    store.onPurchase.listen(nobody, [&](const Store::Product &product) { events.push_back((bought = product).id); });
    store.onFailed.listen(nobody, [&](const std::string &, const std::string &reason) { events.push_back(reason); });
    store.start("GooglePlay", {{"7", "coins.small"}});
    store.buy("7");
    play(1);
    // The payment has gone through but isn't confirmed, so it has to be found on disk. Confirming
    // removes it.
    EXPECT_EQ(Checkout().undelivered().size(), 1u) << "the next start knows it too";
    store.confirm(bought);
    EXPECT_TRUE(Checkout().undelivered().empty());
    checkout.ending = Checkout::Ending::Cancelled;
    store.buy("7");
    play(1);
    EXPECT_EQ(events, (std::vector<std::string>{"7", "UserCancelled"}));
}

TEST_F(ServicesTest, TwoWindowsForgetNoneOfEachOthersPayments) {
    // Both exist before anything is paid, so neither has read the other's payment. Writing only
    // what it knows itself, the second would erase the first.
    Checkout left, right;
    std::string id;
    // The id is known only once the answer comes, during play.
    left.ask("coins", [&](auto, const Checkout::Payment &payment) { id = payment.id; });
    right.ask("gems", [](auto, const auto &) {});
    play(1);
    EXPECT_EQ(Checkout().undelivered().size(), 2u);
    // Takes away only the payment for the coins. The count of payments stays at 2, as delivered
    // ones still belong to it.
    left.markDelivered(id);
    const Checkout next;
    ASSERT_EQ(next.undelivered().size(), 1u);
    EXPECT_EQ(next.undelivered()[0].product, "gems");
    EXPECT_EQ(next.payments(), 2);
}

TEST_F(ServicesTest, NobodyPaysForWhatTheDiskRefusesToRemember) {
    using enum Checkout::Ending;
    auto &checkout = Service<Checkout>::get();
    for (const Checkout::Ending ending : {Paid, Deferred, Silent}) {
        checkout.ending = ending;
        // Empty until an answer comes, so that silence can be told from a refusal.
        std::optional<Checkout::Ending> answer;
        {
            const RefusingDisk disk;
            // The payment can't be noted, so the chosen ending must not come into play: even
            // Deferred and Silent become Declined, and nothing is counted.
            checkout.ask("coins", [&](Checkout::Ending told, const auto &) { answer = told; });
            play(1);
        }
        EXPECT_EQ(answer, Declined);
        EXPECT_EQ(checkout.payments(), 0);
        EXPECT_TRUE(checkout.undelivered().empty());
    }
    // The ending is still Silent, but the disk works again, so this payment is noted although it
    // isn't confirmed.
    checkout.ask("coins", [](auto...) {});
    play(1);
    EXPECT_EQ(Checkout().undelivered().size(), 1u);
    // One complaint for each of the three refused attempts. Taking them out leaves the list empty.
    EXPECT_EQ(std::exchange(complaints, {}).size(), 3u);
}
