#pragma once

#include "core/states/StateMachine.h"

#include <map>

class AdDriver;
class AdPlacement;
class MarrowenML;

// The service of video advertisements, one for the process. The start-up makes it; it then has an `AdPlacement` for
// each row of the table "ad_placements", and those are what screens use:
//
//     if (AdPlayer::IsAvailable(AdPlacementId::DoublePoints))
//         AdPlayer::GetPlacement(AdPlacementId::DoublePoints)->play([](AdPlayer::ViewResult result) { … });
//
// Phones show the ad network's videos and the web build those of its page; on a desktop an advertisement is a message
// box. For a button that does it all see `AdWatchButton`.
class AdPlayer : public StateMachine {
public:
    enum class AdType { Rewarded, Interstitial };
    enum class ViewResult { Watched, Skipped, Failed };
    using ViewCallback = std::function<void(ViewResult)>;

    ~AdPlayer() override;

    static void Initialize();
    static engine::Ref<AdPlayer> Singleton();
    // The service is ready, or has found out that there are no advertisements here. After a network that was slow to
    // start it is raised a second time.
    static engine::Event<> &OnLoaded();
    static bool Ready(); // the placements exist
    static bool IsReady();

    // Null, and an error report, for an id that is unknown; all are while the service isn't ready.
    static engine::Ref<AdPlacement> GetPlacement(int id);
    // Whether there is such a placement and it can play now. Safe to ask at any time.
    static bool IsAvailable(int placementId);
    // Whether the last rewarded video lies at least that placement's "ad_delay" back.
    static bool CanWatchInterstitial(int placementId);
    static bool reachedDailyLimit();             // of all placements together
    static std::shared_ptr<MarrowenML> AdsReq(); // what every placement requires
    static void SetTargetedAdsConsent(bool consentGiven);

    static int WatchedRewardedVideos(); // in this process
    static int LastRewardedPlay();      // server time
    // After each view that the server has confirmed.
    static engine::Event<> &onAfterAdWatch();

private:
    friend class AdPlacement;
    struct StateLoading;
    struct StateLoaded;
    struct StateFailedToLoad : State {}; // unused: a network that doesn't start counts as none
    struct StateNotSupported;

    static void RewardedAdWatched();
    static void AfterRewardComplete() { onAfterAdWatch().raise(); }
    static engine::Ref<AdPlacement> find(int id);
    void startNetwork(float patience = 60); // in seconds
    void finishLoading();
    bool isLoaded() const;
    void makePlacements();

    std::map<AdType, std::unique_ptr<AdDriver>> drivers;
    std::map<int, std::unique_ptr<AdPlacement>> placements;
};
