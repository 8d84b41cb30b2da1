/*
 * Drives video ads through a staged game and checks that a view ends with one result and is paid
 * only when it was watched. Tests set how the ad service and the network behave with scripted
 * commands, start a view by its placement, let game time pass, and then compare the collected
 * results with the player's currencies. Later tests cover the repeating of failed loads, the
 * limits on placements, the watch button and the reports of a web page. The waits are part of the
 * checks, as time limits and retries run on the game's clock.
 */
#include "core/config/Config.h"
#include "engine/services/VideoAds.h"
#include "platform/ads/AdDriver.h"
#include "platform/ads/AdPlacement.h"
#include "platform/ads/ModalAdPlacement.h"
#include "platform/ads/WebVideoAdBridge.h"
#include "tests/support/Authored.h"
#include "tests/support/StagedGameTest.h"
#include "ui/canvas/CanvasManager.h"

using namespace engine;
using enum AdPlayer::ViewResult;

namespace {

class AdsTest : public StagedGameTest {
protected:
    static constexpr int doubling = AdPlacementId::DoublePoints, shop = AdPlacementId::Shop, clubCard = 14;

    // Every test calls this first, some more than once. The options decide the platform and the
    // first state of the ads, and results is emptied so that an earlier round cannot count in the
    // next.
    void begin(const std::string &options = "--platform GooglePlay") {
        perform("options --template dev/pocket --player regular --time 2027-03-01T12:00 " + options + "; wait 1");
        results.clear();
    }
    // The callback adds to results rather than setting a single value, so a view that reported
    // twice would show up as two entries.
    void play(int placement) {
        AdPlayer::GetPlacement(placement)->play([this](AdPlayer::ViewResult result) { results.push_back(result); });
    }
    int views(int placement) { return held("ad_placements", std::to_string(placement), "used_today"); }

    std::vector<AdPlayer::ViewResult> results;
};

TEST_F(AdsTest, EveryViewEndsOnceAndOnlyAWatchedOneIsPaid) {
    // A view counts only if the ad was watched and the server also answered properly: a late
    // answer still pays, while a refusal or nonsense gives Failed.
    const std::pair<const char *, AdPlayer::ViewResult> cases[] = {
        {"ads watched", Watched},     {"ads skipped", Skipped},  {"ads failing", Failed},     {"ads silent", Failed},
        {"network refusing", Failed}, {"network late", Watched}, {"network nonsense", Failed}};
    for (const auto &[trouble, result] : cases) {
        SCOPED_TRACE(trouble);
        begin();
        const int cards = held("currencies", "9");
        perform(trouble);
        play(clubCard);
        EXPECT_FALSE(AdPlayer::IsAvailable(doubling)) << "one view at a time";
        // 15 seconds are enough for the silent ad to be given up. The troubles are then taken
        // away, so that the next video can load.
        perform("wait 15; network good; ads watched");
        EXPECT_EQ(results, std::vector{result});
        // The comparison adds 1 for Watched and 0 for the rest. The amount held and the amount on
        // screen must agree.
        EXPECT_EQ(held("currencies", "9"), cards + (result == Watched));
        EXPECT_EQ(shown(9), cards + (result == Watched));
        AdPlayer::IsAvailable(doubling); // asks for the next video
        perform("wait 0.1");
        EXPECT_TRUE(AdPlayer::IsAvailable(doubling));
        EXPECT_EQ(AdPlayer::IsAvailable(clubCard), result != Watched) << "it cools down after a view that counted";
    }
}

// Nobody asks for a video meanwhile: the buttons that would are hidden.
TEST_F(AdsTest, ANetworkThatSaidNothingIsAskedAgain) {
    begin();
    int loaded = 0;
    // Counts loads without calling IsAvailable, since that call asks for a video itself and would
    // hide a missing retry.
    AdPlayer::GetPlacement(doubling)->getDriver()->onVideoLoaded.listen(nobody, [&] { ++loaded; });
    perform("ads silent");
    play(doubling);
    perform("wait 12; ads watched; wait 60");
    EXPECT_EQ(loaded, 1);

    // The same silence, now from the very start of the game, when no video has been loaded yet.
    begin("--platform GooglePlay --ads silent");
    EXPECT_FALSE(AdPlayer::Ready());
    perform("ads watched; wait 65");
    EXPECT_TRUE(AdPlayer::Ready());
}

TEST_F(AdsTest, TheSignOfThanksIsSeenWhereverItIsMade) {
    begin();
    // Made without naming a parent, and yet it must end up in the UI layer.
    const auto sign = Template::load("shared/sharedAdReward")->make();
    perform("allow lies partly behind a picture; until sharedAdReward/sign 1; look"); // it hangs over the board
    EXPECT_EQ(sign->parent(), CanvasManager::GetLayer(CanvasManager::Layer::UI));
}

TEST_F(AdsTest, AViewIsPaidOnceWhenTheWayToTheServerIsBack) {
    for (const std::string network : {"gone", "silent", "failing"}) {
        SCOPED_TRACE(network);
        begin();
        const int cards = held("currencies", "9");
        play(clubCard);
        // The ad has been watched by now but the server cannot be told, so the view stays open and
        // no result is given until the retry gets through.
        perform("network " + network + "; until modalConnectionError 200");
        EXPECT_TRUE(results.empty());
        perform("network good; tap modalConnectionError/retry; wait 3");
        EXPECT_EQ(results, std::vector{Watched});
        EXPECT_EQ(held("currencies", "9"), cards + 1);
        EXPECT_EQ(shown(9), cards + 1);
    }
}

TEST_F(AdsTest, AViewThatNeverEndsFailsAndALateRewardIsNotHeard) {
    begin();
    // The video would end at 125 seconds, within the second wait. As the one result is Failed, the
    // view must have been given up after 100 seconds but before the reward came, and the late
    // reward neither adds a result nor uses up a daily view.
    Service<VideoAds>::get().secondsOfView = 125;
    play(doubling);
    perform("wait 100");
    EXPECT_TRUE(results.empty());
    perform("wait 30");
    EXPECT_EQ(results, std::vector{Failed});
    EXPECT_EQ(views(doubling), 0);
}

TEST_F(AdsTest, TheGameStartsWithoutANetworkThatNeverAnswers) {
    begin("--platform GooglePlay --ads silent");
    EXPECT_FALSE(AdPlayer::IsReady());
    EXPECT_FALSE(AdPlayer::IsAvailable(doubling));
    // The dialog must still open and offer the store, without a watch button.
    ModalAdPlacement::Make();
    perform("until buttonVisitStore; gone buttonWatch; tap buttonCancel; gone modalAdPlacement");
}

TEST_F(AdsTest, FailedLoadsAreRepeatedEverLaterHoweverOftenSomebodyAsks) {
    begin("--platform GooglePlay --ads none");
    std::vector<double> moments;
    Service<VideoAds>::get().onLoadFailed.listen(nobody, [&](auto, int) { moments.push_back(Time::game()); });
    setSetting("ad_retry_load_cap", 30);
    const Ref<AdDriver> driver = AdPlayer::GetPlacement(shop)->getDriver();
    // Three questions in a row must not start three chains of retries. The count of six below
    // would show it.
    for (int question = 0; question < 3; ++question)
        EXPECT_FALSE(driver->isAvailable());
    perform("wait 65");
    // The first four failures come within 10 seconds, then the waits are 20 and 30. A seventh
    // would need 30 more, which is past the 65 seconds waited.
    ASSERT_EQ(moments.size(), 6u);
    EXPECT_LT(moments[3] - moments[0], 10);
    EXPECT_NEAR(moments[4] - moments[3], 20, 0.1);
    EXPECT_NEAR(moments[5] - moments[4], 30, 0.1);

    bool foundReady = false;
    // Asks from inside the event, so the driver must already count as available when it raises
    // onVideoLoaded.
    driver->onVideoLoaded.listen(nobody, [&] { foundReady = AdPlayer::IsAvailable(shop); });
    // 30 seconds cover the longest wait that the cap allows.
    perform("ads watched; wait 30");
    EXPECT_TRUE(foundReady);

    // After a success the waits begin anew.
    perform("ads none");
    moments.clear();
    play(shop);
    perform("wait 2");
    const std::size_t atOnce = moments.size();
    // Had the long waits gone on, these ten seconds could pass without a try. One more shows that
    // the short waits are back.
    perform("wait 10");
    EXPECT_EQ(moments.size(), atOnce + 1);
}

TEST_F(AdsTest, APlacementKeepsToItsRules) {
    begin("");
    // Without a platform option a view ends in a message box, which has to be closed before the
    // next step.
    const auto watch = [this](int placement) {
        play(placement);
        perform("expect modalMessage Rewarded Video Played Successfully; tap modalMessage/okay; wait 1");
    };
    EXPECT_FALSE(AdPlayer::IsAvailable(AdPlacementId::Interstitial));
    EXPECT_TRUE(AdPlayer::CanWatchInterstitial(AdPlacementId::Interstitial));
    setCell("ad_placements", doubling, "max_daily", 2);
    watch(doubling);
    // A rewarded view also holds back the interstitial. It is allowed again further down, once 300
    // seconds have been skipped.
    EXPECT_FALSE(AdPlayer::CanWatchInterstitial(AdPlacementId::Interstitial));
    watch(doubling);
    // The third view exceeds max_daily of 2 and fails at once, without any waiting.
    play(doubling);
    EXPECT_EQ(results, (std::vector{Watched, Watched, Failed}));

    watch(shop);
    perform("skip 290s");
    EXPECT_FALSE(AdPlayer::IsAvailable(shop));
    perform("skip 10s");
    EXPECT_TRUE(AdPlayer::IsAvailable(shop));
    EXPECT_TRUE(AdPlayer::CanWatchInterstitial(AdPlacementId::Interstitial));
    // Two views of doubling and one of shop make three, so the limit over all placements closes
    // shop although its own pause is over.
    setSetting("ad_watch_daily_max", 3);
    EXPECT_FALSE(AdPlayer::IsAvailable(shop));

    // The game began at 12:00, so twelve hours lead into the next day and the daily counts start
    // again.
    perform("skip 12h");
    EXPECT_TRUE(AdPlayer::IsAvailable(doubling));
    setCell("ad_placements", doubling, "ad_delay", 100'000);
    EXPECT_FALSE(AdPlayer::IsAvailable(doubling));
}

TEST_F(AdsTest, AViewIsPaidAlthoughItsDialogHasGone) {
    begin();
    const int cards = shown(9);
    ModalAdPlacement::Make();
    // The dialog is closed while the view is running, so the payment must not depend on it.
    perform("tap buttonWatch; tap buttonCancel; wait 2");
    EXPECT_EQ(shown(9), cards + 1);
}

TEST_F(AdsTest, ListenersHearThatAPlacementCanPlayAgain) {
    begin("--platform GooglePlay --ads none");
    int changes = 0;
    AdPlayer::GetPlacement(shop)->onUpdateAvailable.listen(nobody, [&] { ++changes; });
    // The video loads on a retry within 11 seconds, and the listener hears of the change once.
    perform("ads watched; wait 11");
    EXPECT_EQ(changes, 1);
}

TEST_F(AdsTest, AViewEndsAlthoughTheSceneIsLoadedAnew) {
    for (const char *options : {"", "--platform GooglePlay"}) {
        begin(options);
        play(doubling);
        // The scene is replaced in the middle of the view. Which result comes is left open, but
        // there must be exactly one, and the placement must be free again.
        perform("wait 0.3; open dev/pocket; wait 3");
        EXPECT_EQ(results.size(), 1u);
        EXPECT_TRUE(AdPlayer::IsAvailable(doubling));
    }
}

TEST_F(AdsTest, TheButtonBehavesAsItsTemplateSays) {
    // The last two texts name the active children of the offer during the view and after it. An
    // empty text means that nothing is shown, whether the button was hidden or destroyed.
    const struct {
        std::string fields, ads, during, afterwards;
    } cases[] = {
        {"", "skipped", "watch loading", "watch available"},
        {"beforeViewBehaviour='ShowSuccessArt' afterFailedViewBehaviour='HideButton'", "skipped", "watch success", ""},
        {"beforeViewBehaviour='HideButton'", "skipped", "", "watch available"},
        {"beforeViewBehaviour='DestroyButton' afterFailedViewBehaviour='BecomeUnavailable'", "skipped", "",
         "unavailable"},
        {"beforeViewBehaviour='BecomeUnavailable'", "watched", "watch unavailable", "watch success"},
        {"afterSuccessfulViewBehaviour='DestroyButton'", "watched", "watch loading", ""},
        {"afterSuccessfulViewBehaviour='Reload'", "watched", "watch loading", "watch available"},
    };
    for (const auto &[fields, ads, during, afterwards] : cases) {
        SCOPED_TRACE(fields);
        begin();
        const std::string xml = "<object name='offer'><AdWatchButton placementID='10' button='#watch' " + fields + R"(
            availableArt='#available' loadingArt='#loading' unavailableArt='#unavailable' successArt='#success'/>
            <use template='ui/button' name='watch'/>
            <object name='available'/><object name='loading'/><object name='unavailable'/><object name='success'/>
        </object>)";
        const auto offer = makeAuthored(xml, CanvasManager::GetLayer(CanvasManager::Layer::Modal));
        // Names come in the order of the children in the template, so the button stands before its
        // art.
        const auto showing = [&] {
            std::string names;
            for (const SceneObject *child : offer->rawChildren())
                if (child->isActive())
                    names += (names.empty() ? "" : " ") + std::string(child->name());
            return names;
        };
        // 0.3 seconds fall within the view, and the further second is enough for it to end.
        perform("ads " + ads + "; tap offer/watch; wait 0.3");
        EXPECT_EQ(showing(), during);
        perform("wait 1");
        EXPECT_EQ(showing(), afterwards);
    }
}

TEST_F(AdsTest, ThePageReportsByTextOrByCode) {
    using enum WebVideoAdBridge::PlayVideoResult;
    begin("");
    Config::setDistributionPlatform(DistributionPlatform::FacebookCanvas);
    std::vector<WebVideoAdBridge::PlayVideoResult> heard;
    const auto ask = [&] { WebVideoAdBridge::PlayVideo([&](auto result) { heard.push_back(result); }); };
    // Case, a hyphen for an underscore and a space at the end do not matter. An empty or unknown
    // text counts as ADS_UNAVAILABLE.
    for (const char *text : {"AD-WATCHED ", "no_zoneId", "", "what"}) {
        ask();
        WebVideoAdBridge::onPlayVideoResultString(text);
    }
    ask();
    // One question gets one answer: three codes arrive, but heard grows by a single entry. Code 1,
    // which means watched below, comes too late here.
    for (const int code : {9, 4, 1})
        WebVideoAdBridge::VideoCompletedHandler(code);
    EXPECT_EQ(heard, (std::vector{AD_WATCHED, NO_ZONEID, ADS_UNAVAILABLE, ADS_UNAVAILABLE, AD_INTERRUPTED}));

    EXPECT_FALSE(AdPlayer::IsReady());
    // On this platform the player is not ready until the setting is on and Initialize has run
    // again.
    setSetting("webgl_ads", 1);
    AdPlayer::Initialize();
    play(shop);
    WebVideoAdBridge::VideoCompletedHandler(1);
    perform("wait 1");
    EXPECT_EQ(results, std::vector{Watched});
}

} // namespace
