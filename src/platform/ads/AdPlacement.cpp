/*
 * Decides whether one placement may play, and takes a view from the driver to the server's answer.
 * A placement is idle until the driver has a video, then ready, then playing, and returns to idle
 * when the view or the server's answer is over. Rules and the driver are asked afresh in
 * `isAvailable`, which also raises an event when its answer changes. The driver is shared by the
 * placements of a kind, so another placement's view makes this one unavailable too.
 */
#include "platform/ads/AdPlacement.h"

#include "core/contexts/Game.h"
#include "core/time/ServerTime.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRow.h"
#include "platform/ads/AdDriver.h"
#include "platform/analytics/AnalyticsManager.h"
#include "server/commands/catalogue/ShopCommands.h"

using namespace engine;
using ViewResult = AdPlayer::ViewResult;

struct AdPlacement::StateVideoReady : State {};

// Asks on entry because the driver's event may have passed unheard: `videoLoaded` ignores one
// raised during a view, and the driver announces its next video before it reports how the view
// ended.
struct AdPlacement::StateIdle : ParentState<AdPlacement> {
    void enter() override {
        if (_m->driver->isAvailable())
            _m->videoLoaded();
    }
};

// From the start of a view until the server has answered.
struct AdPlacement::StatePlaying : ParentState<AdPlacement> {
    void enter() override {
        _m->driver->play([this, stay = weak_from_this()](ViewResult result) {
            if (const auto held = stay.lock())
                result == ViewResult::Watched ? claim() : end(result);
        });
    }

    void claim() {
        // Counted before the server answers, so a view that it refuses also delays interstitials.
        if (_m->_type->getString("ad_type") == "Rewarded")
            AdPlayer::RewardedAdWatched();
        AnalyticsManager::LogEvent("adjust_video_token");
        _m->onWatchedToEnd.raise();
        const auto answered = [this](const ServerRequest::Ref &request) {
            // Set before `end`, whose callback may ask `wasRefused` or `reasonOfFailure`.
            _m->refused = !request->succeeded();
            end(request->succeeded() ? ViewResult::Watched : ViewResult::Failed);
            if (afterReward)
                afterReward(request);
            // Comes last, after both of the caller's callbacks have run.
            if (request->succeeded())
                AdPlayer::AfterRewardComplete();
        };
        ServerBase::VideoAdWatched(_m->_type->id(), {this, answered}, watchData);
    }

    // The caller may ask for the next view at once.
    void end(ViewResult result) {
        // Leaving the state first lets the callback find the placement idle or ready; while
        // playing, `isAvailable` is false.
        toState<StateIdle>();
        if (callback)
            callback(result);
    }

    AdPlayer::ViewCallback callback;
    ServerRequest::Callback afterReward;
    ServerData watchData;
};

// `reqMl` is read from `_type`, so `_type` has to stay declared before it in the class.
AdPlacement::AdPlacement(std::shared_ptr<TypeRow> type, AdDriver &ofItsKind)
    : _type(std::move(type)), driver(&ofItsKind), reqMl(_type->getMML("req_ml")) {
    // Every row counts towards the daily limit.
    row()->rowSet().onUpdate.listen(this, [this](const auto &) { isAvailable(); });
    if (reqMl) {
        reqMl->onProgress.listen(this, [this](const auto &) { isAvailable(); });
        reqMl->activateEvents(0);
    }
    // Before all screens that wait for the driver, so that they find this placement ready.
    driver->onVideoLoaded.listen(this, [this] { videoLoaded(); });
    // Has to be last: with a video at hand it runs through `videoLoaded` to `isAvailable`, which
    // needs the requirements.
    toState<StateIdle>();
}

AdPlacement::~AdPlacement() {
    // Counterpart of `activateEvents` in the constructor.
    if (reqMl)
        reqMl->dispose();
}

void AdPlacement::videoLoaded() {
    if (!dynamic_cast<StateIdle *>(state().get()))
        return;
    toState<StateVideoReady>();
    onAdAvailable.raise();
    isAvailable(); // for those who only listen to `onUpdateAvailable`
}

// A missing requirement counts as met. For "max_daily" and "ad_delay" -1 switches the rule off,
// while a "max_daily" of 0 forbids each view; a "cooldown" of 0 or less means none. With
// "cooldown" 300 and a last view at 1000, the next is allowed from 1300 on. "ad_delay" is measured
// here from the start of the game, not from a view.
bool AdPlacement::isAllowed() const {
    const int cooldown = _type->getInt("cooldown");
    const int mostDaily = _type->getInt("max_daily");
    const int delay = _type->getInt("ad_delay");
    const auto isMet = [](const MarrowenML::ML &requirement) { return !requirement || requirement->canAfford(); };
    return _type->getInt("active") != 0 && isMet(AdPlayer::AdsReq()) && isMet(reqMl) &&
           (cooldown <= 0 || ServerTime::get() >= lastPlay() + cooldown) &&
           (mostDaily == -1 || usedToday() < mostDaily) && (delay == -1 || Time::sinceStart() > delay) &&
           !AdPlayer::reachedDailyLimit();
}

bool AdPlacement::isAvailable() {
    // The driver comes last because asking it can start a load, which a placement that isn't
    // allowed to play doesn't need.
    const bool now = dynamic_cast<StateVideoReady *>(state().get()) && isAllowed() && driver->isAvailable();
    // Stores the new answer before raising, so a listener that asks again gets the same answer and
    // no second event.
    if (std::exchange(available, now) != now)
        onUpdateAvailable.raise();
    return now;
}

void AdPlacement::play(AdPlayer::ViewCallback callback, ServerRequest::Callback afterReward, ServerData watchData) {
    // Cleared before the check, so that a `Failed` for want of a video isn't explained by an
    // earlier refusal.
    refused = false;
    if (!isAvailable()) {
        if (callback)
            callback(ViewResult::Failed);
        return;
    }
    const auto playing = std::make_shared<StatePlaying>();
    playing->callback = std::move(callback);
    playing->afterReward = std::move(afterReward);
    playing->watchData = std::move(watchData);
    // Entering the state starts the view, so its fields must be filled before.
    toState(playing);
}

std::string_view AdPlacement::reasonOfFailure() const {
    return refused ? "Source.VIDEO_REFUSED" : "Source.SHOP_NO_VIDEO";
}

// Looked up anew: an answer that brings the whole row set drops a row that the server doesn't have yet.
std::shared_ptr<MarrowenRow> AdPlacement::row() const {
    return Game::Me()->getRowSet("ad_placements")->getOrCreate({_type->id()});
}

int AdPlacement::lastPlay() const {
    return row()->getInt("last_used");
}

// Compares day numbers, because "used_today" keeps its old value until the server writes the row
// again. A "last_used" of 172900 is day 2 (172900 / 86400): its count holds while the server's day
// is 2 and reads as 0 from day 3 on.
int AdPlacement::viewsOfToday(const MarrowenRow &views) {
    constexpr int secondsOfDay = 86400;
    return views.getInt("last_used") / secondsOfDay >= ServerTime::getDay() ? views.getInt("used_today") : 0;
}
