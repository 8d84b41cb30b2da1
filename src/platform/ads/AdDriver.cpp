/*
 * Drives the advertisements of one kind as a state machine that moves between having a video,
 * lacking one and playing one. Lacking one, it loads from the network and repeats failed loads
 * with growing pauses; `checkState` compares the state with what the network has and announces a
 * new video. A view runs on the network, on the web page or as a message box, and its several
 * possible endings meet in `StatePlaying::end`. That leaves the playing state first and runs the
 * caller's callback last, so the callback finds the driver ready for its next question.
 */
#include "platform/ads/AdDriver.h"

#include "core/config/Config.h"
#include "core/config/Settings.h"
#include "core/reporting/ErrorReporting.h"
#include "data/tables/LocalizationLoader.h"
#include "engine/services/VideoAds.h"
#include "platform/ads/WebVideoAdBridge.h"
#include "ui/dialogs/ModalMessage.h"
#include "ui/sound/MusicPlayer.h"

using namespace engine;
using ViewResult = AdPlayer::ViewResult;

namespace {

// After so long without a word from the network, a view has failed.
constexpr float secondsToAppear = 8;
// Counted from the moment the network displays the video; on the page, from the request.
constexpr float secondsOfLongestView = 120;
constexpr float secondsOfLongestLoad = 30;

VideoAds &network() {
    return Service<VideoAds>::get();
}

bool isPhone() {
    return Config::HardwarePlatform() == HardwarePlatform::iOS ||
           Config::HardwarePlatform() == HardwarePlatform::Android;
}

// Empty off the phones, which makes `tryLoad` return without asking the network.
std::string unitOf(AdPlayer::AdType type) {
    if (!isPhone())
        return {};
    const bool isIos = Config::HardwarePlatform() == HardwarePlatform::iOS;
    if (type == AdPlayer::AdType::Rewarded)
        return Helpers::settingString(isIos ? "maxSDK_reward_IOS" : "maxSDK_reward_Android");
    return Helpers::settingString(isIos ? "maxSDK_interstitial_IOS" : "maxSDK_interstitial_Android");
}

} // namespace

// Does nothing itself: `checkState` recognises by its type that the video was already announced.
struct AdDriver::StateAvailable : State {};

// Reached only on phones, since `hasVideo` is true elsewhere. An interstitial driver rests here
// without loading, so its `play` answers `Failed`.
struct AdDriver::StateNotAvailable : ParentState<AdDriver> {
    void enter() override {
        if (_m->adType != AdPlayer::AdType::Rewarded)
            return;
        network().onLoaded.listen(this, [this](const std::string &) { _m->checkState(); });
        network().onLoadFailed.listen(this, [this](const std::string &, int) { _m->retryLater(); });
        _m->tryLoad();
    }
};

struct AdDriver::StatePlaying : ParentState<AdDriver> {
    explicit StatePlaying(AdPlayer::ViewCallback whenOver) : callback(std::move(whenOver)) {}

    void enter() override {
        if (isPhone())
            playOnNetwork();
        else if (Config::HardwarePlatform() == HardwarePlatform::WebGL)
            playOnPage();
        else
            playAsMessage();
    }

    // In front of everything, as a video would be.
    void playAsMessage() {
        const auto message = ModalMessage::Make(LocalizationLoader::GetLocalized("Source.VIDEO_PRETENDED"));
        TransformExtensions::SetCanvasLayer(message->object(), CanvasManager::Layer::TopMost);
        message->then(this, [this] { end(ViewResult::Watched); });
    }

    void playOnNetwork() {
        // The listeners stand before `show`, so that an ending reported at once isn't missed.
        network().onDisplayFailed.listen(this, [this](const std::string &unit, int code) {
            ErrorReporting::ErrorOccured("MaxSDK Callback: Ad Error", LogLevel::Error, code, {}, {{"adUnitId", unit}});
            end(ViewResult::Failed);
        });
        network().onDisplayed.listen(this, [this](const std::string &) {
            // Replaces the 8 seconds allowed for appearing with 120 for the whole view.
            failAfter(secondsOfLongestView);
            _m->tryLoad(); // the next one
        });
        // Hidden and rewarded both end the view, and whichever the network reports first sets the
        // result.
        network().onHidden.listen(this, [this](const std::string &) { end(ViewResult::Skipped); });
        network().onRewarded.listen(this, [this](const std::string &) { end(ViewResult::Watched); });
        failAfter(secondsToAppear);
        MusicPlayer::setPause(true);
        network().show(_m->rewardedKey, "default");
    }

    void playOnPage() {
        using Result = WebVideoAdBridge::PlayVideoResult;
        failAfter(secondsOfLongestView);
        // The page may answer after the time limit has ended the view. The weak pointer keeps such
        // an answer from touching a state that is gone, and `held` keeps the state alive while
        // `end` runs.
        WebVideoAdBridge::PlayVideo([this, stay = weak_from_this()](Result result) {
            if (const auto held = stay.lock())
                end(result == Result::AD_WATCHED       ? ViewResult::Watched
                    : result == Result::AD_INTERRUPTED ? ViewResult::Skipped
                                                       : ViewResult::Failed);
        });
    }

    // One limit at a time: a new one cancels the one before.
    void failAfter(float seconds) {
        _limit.cancel();
        _limit = after(seconds, this, [this] { end(ViewResult::Failed); });
    }

    // The first ending decides.
    void end(ViewResult result) {
        if (exited())
            return;
        // Matches the pause in `playOnNetwork`, the one way of playing that stops the music.
        if (isPhone())
            MusicPlayer::setPause(false);
        // Leaves this state whether or not there is a next video, so later endings stop at
        // `exited`.
        _m->checkState();
        if (callback)
            callback(result);
    }

    AdPlayer::ViewCallback callback;
    Delay _limit;
};

AdDriver::AdDriver(AdPlayer::AdType type) : adType(type) {
    (type == AdPlayer::AdType::Rewarded ? rewardedKey : interstitialKey) = unitOf(type);
    // The ids must be filled by now, because this call reads them and may start the first load.
    // Nobody listens to `onVideoLoaded` yet; placements ask for themselves when they are made.
    checkState();
}

// Phones show no interstitials. Only they load ahead: elsewhere there is always something to try.
bool AdDriver::hasVideo() const {
    return !isPhone() || (!rewardedKey.empty() && network().isReady(rewardedKey));
}

// Without a video this enters `StateNotAvailable`, whose `enter` asks for a load. With one it acts
// just on the change, so repeated questions raise no further event.
void AdDriver::checkState() {
    if (!hasVideo()) {
        toState<StateNotAvailable>();
    } else if (!dynamic_cast<StateAvailable *>(state().get())) {
        // A success resets the doubling, so the next run of failures starts with short waits
        // again.
        retryDelay = Helpers::settingInt("ad_initial_retry_delay", 5);
        _retry.cancel();
        _silence.cancel();
        toState<StateAvailable>();
        // Raised after the change of state: a listener that calls `isAvailable` from here finds
        // `StateAvailable` and doesn't cause a second event.
        onVideoLoaded.raise();
    }
}

bool AdDriver::isAvailable() {
    // Must come before `checkState`, which would leave `StatePlaying` and drop the view without
    // calling its callback.
    if (dynamic_cast<StatePlaying *>(state().get()))
        return false;
    checkState();
    return hasVideo();
}

void AdDriver::play(AdPlayer::ViewCallback callback) {
    if (isAvailable())
        toState(std::make_shared<StatePlaying>(std::move(callback)));
    else if (callback)
        callback(ViewResult::Failed);
}

// A network that doesn't answer has failed too.
void AdDriver::tryLoad() {
    if (rewardedKey.empty())
        return;
    _silence.cancel();
    // Also covers the load that is started during a view, when `StateNotAvailable` isn't there to
    // hear of a failure.
    _silence = after(secondsOfLongestLoad, this, [this] {
        if (!hasVideo())
            retryLater();
    });
    network().load(rewardedKey);
}

// Questions ask for loads too; their failures neither multiply the retries nor put them off.
void AdDriver::retryLater() {
    _silence.cancel();
    if (_retry.isPending())
        return;
    // Doubles before it waits: from 5 the waits are 10, 20, 40, 80, 160 and 320 seconds, then 600
    // instead of 640.
    retryDelay = std::min(2 * retryDelay, Helpers::settingInt("ad_retry_load_cap", 600));
    _retry = after(float(retryDelay), this, [this] { tryLoad(); });
}
