#pragma once

#include "contract/AdPlacementId.h"
#include "platform/ads/AdPlayer.h"
#include "server/requests/ServerRequest.h"

class MarrowenRow;
class TypeRow;

// One place in the game at which an advertisement may be watched: a row of the table "ad_placements". It knows whether
// it may play now, plays, and has the server pay for the view. Get it from `AdPlayer::GetPlacement`.
class AdPlacement : public StateMachine {
public:
    AdPlacement(std::shared_ptr<TypeRow> type, AdDriver &ofItsKind);
    ~AdPlacement() override;

    // Whether its requirements, cool-down and daily limits allow a view, and there is a video.
    bool isAvailable();
    // `callback` runs exactly once: with `Watched` only when the server has accepted the view, and with `Failed` at
    // once when the placement isn't available. If the server was asked, `afterReward` then gets its answer, which has
    // the "payout". Both may be null, and may run after the caller's screen has gone. `watchData` travels with the
    // command.
    void play(AdPlayer::ViewCallback callback, ServerRequest::Callback afterReward = nullptr,
              ServerData watchData = {});

    // After `Failed`: whether the view was watched to its end and the server didn't accept it, and the key of the text
    // that tells the player why there is no reward.
    bool wasRefused() const { return refused; }
    std::string_view reasonOfFailure() const;

    const std::shared_ptr<TypeRow> &type() const { return _type; }
    engine::Ref<AdDriver> getDriver() const { return driver; }
    int lastPlay() const; // server time
    int usedToday() const { return viewsOfToday(*row()); }
    // Of a player's row of "ad_placements". Days begin at midnight UTC.
    static int viewsOfToday(const MarrowenRow &views);

    engine::Event<> onAdAvailable;     // it has a video again
    engine::Event<> onUpdateAvailable; // `isAvailable` has found another answer than before
    engine::Event<> onWatchedToEnd;    // the server is now told of the view: who left would lose its reward

private:
    struct StateIdle;
    struct StateVideoReady;
    struct StatePlaying;

    std::shared_ptr<MarrowenRow> row() const; // the player's
    bool isAllowed() const;
    void videoLoaded();

    std::shared_ptr<TypeRow> _type;
    engine::Ref<AdDriver> driver;
    std::shared_ptr<MarrowenML> reqMl;
    bool available = false;
    bool refused = false;
};
