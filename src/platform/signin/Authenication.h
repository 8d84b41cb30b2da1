#pragma once

#include "engine/value/ValueMap.h"
#include "platform/signin/PublishingEngine.h"

// One step of a sign-in run: asks one service who the player is.
class PublishingEngine::Authenication : public std::enable_shared_from_this<PublishingEngine::Authenication> {
public:
    enum class ConnectedState { NotConnected, Connected };
    using Done = std::function<void()>;

    Authenication(AuthenticationPlatform platform, bool prompt) : _platform(platform), _prompt(prompt) {}
    virtual ~Authenication() = default;

    // Calls back once, when the answer is settled.
    virtual void authenticate(Done callback) = 0;

    std::string_view platformName() const;
    ConnectedState connectedState() const { return _connectedState; }
    // What the authority gets to know.
    engine::ValueMap asDictionary() const;
    // The service took too long: what it has told so far stands, and a later answer counts for nothing.
    void giveUp() { _wasGivenUp = true; }

protected:
    bool prompt() const { return _prompt; } // whether the player may be asked
    bool wasGivenUp() const { return _wasGivenUp; }
    void connect(std::string userId, std::string authKey);

private:
    const AuthenticationPlatform _platform;
    const bool _prompt;
    bool _wasGivenUp = false;
    ConnectedState _connectedState = ConnectedState::NotConnected;
    std::string _userId;
    std::string _authKey; // the proof; it belongs in no log
};
