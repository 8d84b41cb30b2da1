#pragma once

#include "platform/signin/Authenication.h"

// Signing in with an Apple account. A player who did so once stays signed in until Apple says otherwise.
class PublishingEngine::AuthenticationApple final : public Authenication {
public:
    explicit AuthenticationApple(bool prompt) : Authenication(AuthenticationPlatform::Apple, prompt) {}
    void authenticate(Done callback) override;

    static bool Connected(); // in this process
    static std::string UserId();

private:
    void logIn(Done callback);
    void finish(const std::string &userId, const std::string &identityToken, const Done &callback);
};
