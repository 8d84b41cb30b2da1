#pragma once

#include "engine/object/Waiting.h"
#include "platform/ads/AdPlayer.h"

#include <string>

// Keeps an advertisement of one kind loaded, and plays one at a time. A load that fails is repeated, after twice as
// long each time. `AdPlayer` owns one for each kind; screens play through an `AdPlacement`.
class AdDriver : public StateMachine {
public:
    explicit AdDriver(AdPlayer::AdType type);

    // Asks the network for an advertisement when there is none. False during a view.
    bool isAvailable();
    // The callback runs exactly once, also when the network never tells how the view went. The driver is free by then.
    void play(AdPlayer::ViewCallback callback);

    // There is an advertisement again: who found none may ask anew.
    engine::Event<> onVideoLoaded;

private:
    struct StateNotAvailable;
    struct StateAvailable;
    struct StatePlaying;

    bool hasVideo() const;
    void checkState();
    void tryLoad();
    void retryLater();

    AdPlayer::AdType adType;
    // The network's ids. Only that of the driver's own kind is filled, and only on a phone.
    std::string rewardedKey;
    std::string interstitialKey;
    int retryDelay = 5; // seconds
    engine::Delay _retry;
    engine::Delay _silence; // ends a load that is never answered
};
