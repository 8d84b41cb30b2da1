/*
 * Finds out who the player is by asking several sign-in services and sending what they say to the
 * game server. The constructor makes a Run, whose begin() starts the social network once a
 * process; ask() then takes the prompting steps one by one and the rest together. When the last
 * has answered or run out of time, signIn() sends the credentials, and finish() stores the session
 * and calls back. The callbacks hold the Run by shared pointer, so it lives as long as something
 * waits for it.
 */
#include "platform/signin/PublishingEngine.h"

#include "core/config/Config.h"
#include "core/reporting/BigData.h"
#include "core/reporting/Logging.h"
#include "core/time/TimeLimit.h"
#include "data/rows/MarrowenAuthority.h"
#include "engine/base/Static.h"
#include "engine/services/HostPage.h"
#include "engine/services/Service.h"
#include "engine/services/SocialNetwork.h"
#include "engine/value/Enum.h"
#include "engine/value/ValueList.h"
#include "platform/signin/AuthenicationGameCenter.h"
#include "platform/signin/AuthenticationApple.h"
#include "platform/signin/AuthenticationDeviceID.h"
#include "platform/signin/AuthenticationFacebook.h"
#include "platform/signin/AuthenticationGPGS.h"
#include "platform/signin/ModalSigningIn.h"
#include "server/requests/ServerRequest.h"

#include <algorithm>

using namespace engine;

using Distribution = DistributionPlatform;
using Platform = PublishingEngine::AuthenticationPlatform;

namespace {

struct State {
    std::shared_ptr<PublishingSession> currentSession;
    bool FbInitCalled = false;
    std::function<void()> stopWaiting; // for the last step that could ask the player; nothing once that has answered
};
Static<State> state;

// Seconds for a service to answer. Those that may ask the player get time for reading and typing.
constexpr float patience = 10;
constexpr float patienceWithPlayer = 300;
constexpr float secondsBeforeCancel = 1.5f;

std::shared_ptr<PublishingEngine::Authenication> makeStep(Platform platform, bool prompt) {
    switch (platform) {
    case Platform::Facebook:
        return std::make_shared<PublishingEngine::AuthenticationFacebook>(prompt);
    case Platform::GameCenter:
        return std::make_shared<PublishingEngine::AuthenicationGameCenter>(prompt);
    case Platform::GooglePlayGameServices:
        return std::make_shared<PublishingEngine::AuthenticationGPGS>(prompt);
    case Platform::Apple:
        return std::make_shared<PublishingEngine::AuthenticationApple>(prompt);
    case Platform::DeviceID:
        break;
    }
    // A number from promptFor that names no platform ends up here too and gets a device step.
    return std::make_shared<PublishingEngine::AuthenticationDeviceID>(prompt);
}

// A server that friends run for themselves can't check the proof of any service, and knows players by their devices.
bool isPrivateServer() {
    return Config::AuthEndpoint().find(Config::HostName) == std::string::npos;
}

bool isConnected(Platform platform) {
    using Connected = PublishingEngine::Authenication::ConnectedState;
    switch (platform) {
    case Platform::Facebook:
        return PublishingEngine::AuthenticationFacebook::Connected();
    case Platform::GameCenter:
        return PublishingEngine::AuthenicationGameCenter::State() == Connected::Connected;
    case Platform::GooglePlayGameServices:
        return PublishingEngine::AuthenticationGPGS::State() == Connected::Connected;
    case Platform::Apple:
        return PublishingEngine::AuthenticationApple::Connected();
    case Platform::DeviceID:
        break;
    }
    // The device needs no sign-in, so it counts as connected.
    return true;
}

} // namespace

void PublishingEngine::LogPrimaryAuth() {
    Platform primary = Platform::DeviceID;
    for (const Platform platform : AuthenticationPriorities(Config::DistributionPlatform()))
        if (isConnected(platform))
            primary = platform;
    Helpers::BigDataLog(BigData::Log_type::Client, "authentication", "primary", {{"primary", enumName(primary)}});
}

// The run itself. Whoever it waits for holds it.
class PublishingEngine::Run : public std::enable_shared_from_this<Run> {
public:
    Run(Callback callback, MarrowenAuthority &authority, const std::vector<Platform> &promptFor, bool isAskedFor)
        : _callback(std::move(callback)), _authority(authority), _mayPrompt(promptFor.size()), _isAskedFor(isAskedFor) {
        // The prompting platforms go first, so that an index below _mayPrompt is enough to tell
        // who may ask. With Facebook asked for on Google Play, the steps are Facebook,
        // GooglePlayGameServices and DeviceID, and _mayPrompt is 1: only step 0 may show
        // something.
        std::vector<Platform> platforms = promptFor;
        for (const Platform platform : AuthenticationPriorities(Config::DistributionPlatform()))
            if (std::ranges::find(platforms, platform) == platforms.end())
                platforms.push_back(platform);
        if (isPrivateServer() && !std::ranges::count(platforms, Platform::DeviceID))
            platforms.push_back(Platform::DeviceID);
        for (const Platform platform : platforms)
            _steps.push_back(makeStep(platform, _steps.size() < _mayPrompt));
    }

    void begin() {
        const auto goOn = [run = shared_from_this()] { run->ask(0); };
        // The flag is set before the network has started, so a later run goes on at once instead
        // of starting it again.
        if (std::exchange(state->FbInitCalled, true))
            goOn();
        else
            Service<SocialNetwork>::get().start(nobody, withTimeLimit(patience, goOn));
    }

private:
    // Those who may show something come one after another, then all others at once.
    void ask(std::size_t step) {
        if (step < _mayPrompt)
            return authenticate(step, "Prompt authentication for ",
                                offeringCancel([run = shared_from_this(), step] { run->ask(step + 1); }));
        // Without the extra one, a step that answers at once would bring the count to 0 and sign
        // in before the others were asked. With two such steps it goes 1, 2, 1, 2, 1 and reaches 0
        // only in the call after the loop, which also covers having no steps left.
        _waiting = 1; // more than the steps, since some of them answer at once
        for (; step < _steps.size(); ++step) {
            ++_waiting;
            authenticate(step, "Authentication for ", [run = shared_from_this()] {
                Helpers::Log("Done authentication step");
                run->oneLess();
            });
        }
        oneLess();
    }

    // Where the player has asked to connect, the game is covered already. At its start nothing else shows a way out.
    std::function<void()> offeringCancel(std::function<void()> goOn) const {
        if (_isAskedFor)
            return goOn;
        // The cover may not exist yet when the step ends, so both functions share a holder that
        // starts out empty. An answer after one second cancels the delay and no cover appears; one
        // after three seconds closes the cover made at 1.5.
        const auto cover = std::make_shared<Ref<ModalSigningIn>>();
        Delay delay = after(secondsBeforeCancel, nobody,
                            [cover] { *cover = ModalSigningIn::Make(PublishingEngine::StopWaitingForPlayer); });
        return [cover, delay, goOn = std::move(goOn)]() mutable {
            delay.cancel();
            if (*cover)
                (*cover)->close();
            goOn();
        };
    }

    void authenticate(std::size_t step, std::string_view message, std::function<void()> goOn) {
        const auto &asked = _steps[step];
        Helpers::Log(std::string(message) + std::string(asked->platformName()));
        // The Apple and Facebook steps check wasGivenUp() before they take an answer. Without this
        // mark, a late one could still connect while the run is already elsewhere.
        const auto giveUp = [asked, goOn] {
            asked->giveUp();
            goOn();
        };
        const auto end = withTimeLimit(step < _mayPrompt ? patienceWithPlayer : patience, goOn, giveUp);
        // Cancelling marks the step as given up, just as its time limit does, and then goes
        // through end, so the run moves on to the next step instead of stopping. Steps that can't
        // prompt leave this function alone.
        if (step < _mayPrompt)
            state->stopWaiting = [asked, end] {
                asked->giveUp();
                end();
            };
        asked->authenticate(end);
    }

    void oneLess() {
        if (--_waiting > 0)
            return;
        if (isKnown())
            return signIn();
        // Whom no service names, as in a browser after a cancelled sign-in, plays as the device's own player.
        _steps.push_back(makeStep(Platform::DeviceID, false));
        // This step isn't counted in _waiting and needs no time limit, since the device step calls
        // back before its authenticate() returns.
        _steps.back()->authenticate([run = shared_from_this()] { run->signIn(); });
    }

    bool isKnown() const {
        return std::ranges::any_of(_steps, [](const auto &step) {
            return step->connectedState() == Authenication::ConnectedState::Connected;
        });
    }

    // Sends an entry for every step under its platform name, connected or not, and leaves it to
    // the authority to find the player. It may run again for the same steps when finish() gets no
    // player.
    void signIn() {
        ValueMap credentials;
        for (const auto &step : _steps)
            credentials.set(step->platformName(), step->asDictionary());
        _authority.authenticate(credentials, [run = shared_from_this()](const ValueMap &answer) {
            run->finish(std::make_shared<PublishingSession>(answer));
        });
    }

    void finish(const std::shared_ptr<PublishingSession> &session) {
        // The run's callback isn't called for an answer without a player. The socket error's
        // handlers get a function that repeats signIn() instead, and that function keeps the run
        // alive.
        if (!session->isSignedIn()) {
            log::error("the game server's answer to the sign-in names no player");
            ServerRequest::OnSocketError().raise([run = shared_from_this()] { run->signIn(); });
            return;
        }
        // Stored before the callback, so that CurrentSession() already gives the new session
        // there.
        state->currentSession = session;
        _callback(session);
        LogPrimaryAuth();
    }

    Callback _callback;
    MarrowenAuthority &_authority;
    std::size_t _mayPrompt; // so many of the first steps may ask the player
    bool _isAskedFor;       // by the player, from a running game
    std::vector<std::shared_ptr<Authenication>> _steps;
    int _waiting = 0;
};

PublishingEngine::PublishingEngine(Callback callback, MarrowenAuthority &authority, const Value &promptFor) {
    std::vector<Platform> platforms;
    // None leaves the choice to the distribution's defaults. A list, even an empty one, counts as
    // the player's own wish, and the run then makes no cover itself.
    if (promptFor.isNone())
        std::ranges::copy(AuthenticationPromptingDefaults(Config::DistributionPlatform()),
                          std::back_inserter(platforms));
    for (const Value &platform : promptFor.list())
        platforms.push_back(Platform(platform.integer()));
    // begin() can't be called from Run's constructor, as shared_from_this() works only once a
    // shared pointer owns the object.
    std::make_shared<Run>(std::move(callback), authority, platforms, !promptFor.isNone())->begin();
}

void PublishingEngine::StopWaitingForPlayer() {
    // Taken out before the call, because stop() may lead straight into the next prompting step,
    // which puts its own function here; clearing it afterwards would wipe that one.
    if (const auto stop = std::exchange(state->stopWaiting, nullptr))
        stop();
}

std::shared_ptr<PublishingSession> PublishingEngine::CurrentSession() {
    return state->currentSession;
}

Distribution PublishingEngine::DetectDistributionPlatform() {
#if defined(__ANDROID__)
    return Distribution::GooglePlay;
#elif defined(__APPLE__)
    return Distribution::AppleAppStore;
#else
    const std::string page = Service<HostPage>::get().address(); // none outside a browser
    // Having no page counts as development, and so does a page on localhost, but only if a port
    // follows the name, because the colon is part of the search.
    return page.empty() || page.find("localhost:") != std::string::npos ? Distribution::Dev
                                                                        : Distribution::FacebookCanvas;
#endif
}

HardwarePlatform PublishingEngine::DistributionHardwareMap(Distribution distribution) {
    switch (distribution) {
    case Distribution::GooglePlay:
    case Distribution::AmazonApps:
        return HardwarePlatform::Android;
    case Distribution::AppleAppStore:
        return HardwarePlatform::iOS;
    case Distribution::FacebookCanvas:
        return HardwarePlatform::WebGL;
    case Distribution::Dev:
        break;
    }
    return HardwarePlatform::Editor;
}

// The arrays are static, so the spans stay valid after the return. A run takes its steps in this
// order, after those that prompt.
std::span<const Platform> PublishingEngine::AuthenticationPriorities(Distribution distribution) {
    static constexpr Platform googlePlay[] = {Platform::Facebook, Platform::GooglePlayGameServices, Platform::DeviceID};
    static constexpr Platform amazon[] = {Platform::Facebook, Platform::DeviceID};
    static constexpr Platform apple[] = {Platform::Facebook, Platform::Apple, Platform::GameCenter, Platform::DeviceID};
    // The device is left out here: a player whom Facebook doesn't name gets a device step only at
    // the end, in oneLess(), or from the beginning on a private server.
    static constexpr Platform canvas[] = {Platform::Facebook};
    static constexpr Platform developer[] = {Platform::Apple, Platform::DeviceID};
    switch (distribution) {
    case Distribution::GooglePlay:
        return googlePlay;
    case Distribution::AmazonApps:
        return amazon;
    case Distribution::AppleAppStore:
        return apple;
    case Distribution::FacebookCanvas:
        return canvas;
    case Distribution::Dev:
        break;
    }
    return developer;
}

// The empty span makes _mayPrompt 0, so a start on a phone asks all its steps at once and makes
// none of them with leave to prompt.
std::span<const Platform> PublishingEngine::AuthenticationPromptingDefaults(Distribution distribution) {
    return distribution == Distribution::FacebookCanvas ? AuthenticationPriorities(distribution)
                                                        : std::span<const Platform>();
}
