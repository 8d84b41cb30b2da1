/*
 * Starts the video service for the platform and holds the drivers and placements that screens
 * reach by id. `Initialize` enters `StateLoading`, which ends in `StateLoaded` once the placements
 * are made, or in `StateNotSupported` when advertisements are switched off or the network is slow.
 * Both raise `OnLoaded`, and a late network still leads from the second to the first. The static
 * methods share one `Process`, which also counts the rewarded views of this run.
 */
#include "platform/ads/AdPlayer.h"

#include "core/config/Config.h"
#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "core/reporting/ErrorReporting.h"
#include "core/time/ServerTime.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/User.h"
#include "data/tables/TypeSelect.h"
#include "engine/services/VideoAds.h"
#include "platform/ads/AdDriver.h"
#include "platform/ads/AdPlacement.h"
#include "platform/ads/WebVideoAdBridge.h"

using namespace engine;

namespace {

// Ends just the wait of those who listen to `OnLoaded`; the request to the network stays open.
constexpr float secondsForNetworkToStart = 4;

struct Process {
    std::unique_ptr<AdPlayer> player;
    std::shared_ptr<MarrowenML> adsReq;
    // Set on loading and not cleared again in this file.
    bool ready = false;
    int watchedRewardedVideos = 0;
    int lastRewardedPlay = 0;
    Event<> onLoaded;
    Event<> onAfterAdWatch;
};
Static<Process> process;

} // namespace

struct AdPlayer::StateLoaded : State {
    void enter() override {
        // Set before the event, since listeners ask `IsReady` again when it comes.
        process->ready = true;
        OnLoaded().raise();
    }
};

// Leaves `ready` false, so a listener that still wants advertisements has to go on waiting for the
// next `OnLoaded`.
struct AdPlayer::StateNotSupported : State {
    void enter() override { OnLoaded().raise(); }
};

struct AdPlayer::StateLoading : ParentState<AdPlayer> {
    void enter() override {
        // Comes before anything that makes placements: their constructors may already ask `AdsReq`
        // through `isAvailable`.
        process->adsReq =
            Helpers::SettingExists("ads_req_ml") ? Helpers::settingMML("ads_req_ml") : MarrowenML::Make(ValueList());
        switch (Config::HardwarePlatform()) {
        case HardwarePlatform::Editor:
            return finish();
        case HardwarePlatform::WebGL:
            return startPage();
        default:
            return startNetwork();
        }
    }

    void startPage() {
        if (!Helpers::settingBool("webgl_ads"))
            return giveUp();
        WebVideoAdBridge::init(Helpers::settingInt("applixir_dev_id"), Helpers::settingInt("applixir_game_id"),
                               Helpers::settingInt("applixir_zone_id"), false);
        finish();
    }

    void startNetwork() {
        if (!Helpers::settingBool("maxSDK_enabled"))
            return giveUp();
        after(secondsForNetworkToStart, this, [this] { giveUp(); });
        // Run by the player and not by this state, so that an answer after the 4 seconds still
        // reaches `finishLoading`.
        _m->startNetwork();
    }

    void finish() { _m->finishLoading(); }

    void giveUp() { toState<StateNotSupported>(); }
};

// Defined here because the maps hold `unique_ptr`s, and destroying those needs the full `AdDriver`
// and `AdPlacement`.
AdPlayer::~AdPlayer() = default;

// The game goes on without a network that is slow to start. Its advertisements come once it has, and one that says
// nothing at all is asked again.
void AdPlayer::startNetwork(float patience) {
    Service<VideoAds>::get().start(Helpers::settingString("maxSDK_key"), this, [this] { finishLoading(); });
    // Waits twice as long each time: starting with 60 seconds, the network is asked again after
    // 60, 180 and 420 seconds in all.
    after(patience, this, [this, patience] {
        if (!isLoaded())
            startNetwork(2 * patience);
    });
}

bool AdPlayer::isLoaded() const {
    return dynamic_cast<StateLoaded *>(state().get());
}

void AdPlayer::finishLoading() {
    // Several requests may be open and each may answer. A second pass would replace drivers and
    // placements that screens still refer to.
    if (isLoaded())
        return;
    makePlacements();
    toState<StateLoaded>();
}

void AdPlayer::Initialize() {
    // Stored before the state is entered: in the editor loading finishes at once, and listeners of
    // `OnLoaded` then need `Singleton`.
    process->player = std::make_unique<AdPlayer>();
    process->player->toState<StateLoading>();
}

void AdPlayer::makePlacements() {
    // The drivers go first because the placements refer to them. In the class `drivers` is
    // declared before `placements`, so that on destruction the placements go first.
    for (const AdType type : {AdType::Interstitial, AdType::Rewarded})
        drivers[type] = std::make_unique<AdDriver>(type);
    const auto table = TypeSelect::Select("ad_placements");
    // The service still counts as loaded then, with no placements in it.
    if (!table || !Game::Me())
        return;
    for (const auto &row : table->sort("id")) {
        // Any text but "Interstitial" gets the rewarded driver.
        const AdType type = row->getString("ad_type") == "Interstitial" ? AdType::Interstitial : AdType::Rewarded;
        placements[row->id()] = std::make_unique<AdPlacement>(row, *drivers[type]);
    }
}

Ref<AdPlayer> AdPlayer::Singleton() {
    return process->player.get();
}

Event<> &AdPlayer::OnLoaded() {
    return process->onLoaded;
}

bool AdPlayer::Ready() {
    return process->ready;
}

// On the web the setting alone answers, even before loading is done; elsewhere the placements must
// exist.
bool AdPlayer::IsReady() {
    return Config::HardwarePlatform() == HardwarePlatform::WebGL ? Helpers::settingBool("webgl_ads") : Ready();
}

Ref<AdPlacement> AdPlayer::find(int id) {
    const Ref<AdPlayer> player = Singleton();
    // `contains` keeps the lookup of an unknown id from adding an empty entry to the map.
    return player && player->placements.contains(id) ? player->placements[id].get() : nullptr;
}

// Reports an unknown id, unlike `IsAvailable`, which uses `find` to ask quietly.
Ref<AdPlacement> AdPlayer::GetPlacement(int id) {
    const Ref<AdPlacement> placement = find(id);
    if (!placement)
        ErrorReporting::ErrorOccured("Calling AdPlayer GetPlacement on a null placement", LogLevel::Error, id);
    return placement;
}

bool AdPlayer::IsAvailable(int placementId) {
    const Ref<AdPlacement> placement = find(placementId);
    return placement && placement->isAvailable();
}

// Before the first rewarded view there is nothing to keep a distance from, so even an unknown id
// gives true; after it an unknown id gives false. With a last view at 1000 and "ad_delay" 60, the
// answer is true from 1060 on.
bool AdPlayer::CanWatchInterstitial(int placementId) {
    if (WatchedRewardedVideos() == 0)
        return true;
    const auto type = TypeSelect::Select("ad_placements", placementId);
    return type && ServerTime::get() >= LastRewardedPlay() + type->getInt("ad_delay");
}

// Needs a player. Views of 3 and 2 at two placements reach a limit of 5, and a limit of 0 is
// reached without any view.
bool AdPlayer::reachedDailyLimit() {
    int views = 0;
    for (const auto &row : Game::Me()->getRowSet("ad_placements")->rows())
        views += AdPlacement::viewsOfToday(*row);
    return views >= Helpers::settingInt("ad_watch_daily_max");
}

std::shared_ptr<MarrowenML> AdPlayer::AdsReq() {
    return process->adsReq;
}

void AdPlayer::SetTargetedAdsConsent(bool consentGiven) {
    Service<VideoAds>::get().allowTargeting(consentGiven);
}

int AdPlayer::WatchedRewardedVideos() {
    return process->watchedRewardedVideos;
}

int AdPlayer::LastRewardedPlay() {
    return process->lastRewardedPlay;
}

Event<> &AdPlayer::onAfterAdWatch() {
    return process->onAfterAdWatch;
}

void AdPlayer::RewardedAdWatched() {
    ++process->watchedRewardedVideos;
    process->lastRewardedPlay = ServerTime::get();
}
