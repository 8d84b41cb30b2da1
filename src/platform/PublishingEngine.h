#pragma once

#include "engine/base/Static.h"
#include "engine/value/ValueMap.h"

#include <functional>
#include <memory>
#include <string>

class MarrowenAuthority;

// A player who has signed in.
class PublishingSession {
public:
    std::string userId;
    std::string auth;
    engine::ValueMap data; // the whole answer
    engine::ValueMap platforms;
};

// One sign-in run. Constructing it starts the run, which then keeps itself until it is done.
class PublishingEngine {
public:
    enum class DistributionPlatform { GooglePlay, AppleAppStore, AmazonApps, FacebookCanvas, Dev };
    enum class HardwarePlatform { iOS, Android, WebGL, Editor };
    using Callback = std::function<void(std::shared_ptr<PublishingSession>)>;

    PublishingEngine(Callback callback, MarrowenAuthority &authority, const engine::Value &promptFor);

    static DistributionPlatform DetectDistributionPlatform();

    class AuthenticationFacebook {
    public:
        static std::string UserId();
    };
};
