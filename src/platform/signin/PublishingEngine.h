#pragma once

#include "core/config/Platforms.h"
#include "engine/value/Value.h"
#include "platform/session/PublishingSession.h"

#include <functional>
#include <memory>
#include <span>

class MarrowenAuthority;

// One sign-in run: asks everyone who may know the player, hands what they know to the authority, and calls back with
// the player that the authority found. Constructing it starts the run, which keeps itself until it is done.
class PublishingEngine {
public:
    using DistributionPlatform = ::DistributionPlatform;
    using HardwarePlatform = ::HardwarePlatform;
    enum class AuthenticationPlatform { Facebook, GameCenter, GooglePlayGameServices, Apple, DeviceID };
    using Callback = std::function<void(std::shared_ptr<PublishingSession>)>;

    // The platforms that may show the player a question, as a list of numbers; with none, those that do so by
    // themselves in this distribution.
    PublishingEngine(Callback callback, MarrowenAuthority &authority, const engine::Value &promptFor);

    // Of the run that ended last; none before.
    static std::shared_ptr<PublishingSession> CurrentSession();

    static DistributionPlatform DetectDistributionPlatform();
    static HardwarePlatform DistributionHardwareMap(DistributionPlatform distribution);
    // Who may know the player, the most important first, and who of them asks without being told to.
    static std::span<const AuthenticationPlatform> AuthenticationPriorities(DistributionPlatform distribution);
    static std::span<const AuthenticationPlatform> AuthenticationPromptingDefaults(DistributionPlatform distribution);

    // Let the player sign in to Facebook or Apple, or out, while the game runs. A change loads the scene anew with that
    // context, perhaps for another player; the callback, which may be null, then runs there. It runs at once for an
    // account that is connected already.
    using OnConnect = std::function<void(bool connected)>;
    static void ForcePromptConnect(AuthenticationPlatform kind, std::string_view returnToContext, OnConnect callback);
    static void FacebookConnect(std::string_view returnToContext, OnConnect callback);
    static void FacebookDisconnect(std::string_view returnToContext, OnConnect callback);

    // Notes by which of them the player is known: the last one of that list that is connected.
    static void LogPrimaryAuth();

    // The steps of a run; each has a header of its own.
    class Authenication;
    class AuthenticationDeviceID;
    class AuthenticationFacebook;
    class AuthenticationGPGS;
    class AuthenicationGameCenter;
    class AuthenticationApple;

private:
    class Run;

    // The run goes on as if the service's question had been closed.
    static void StopWaitingForPlayer();
    static void Connected(const PublishingSession &session, std::string_view returnToContext, OnConnect callback);
};
