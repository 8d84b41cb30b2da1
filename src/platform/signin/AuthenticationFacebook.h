#pragma once

#include "platform/signin/Authenication.h"

// The social network. When the player may be asked, it also asks for the permissions that the game would like.
class PublishingEngine::AuthenticationFacebook final : public Authenication {
public:
    explicit AuthenticationFacebook(bool prompt) : Authenication(AuthenticationPlatform::Facebook, prompt) {}
    void authenticate(Done callback) override;

    static bool Connected(); // in this process
    static void setConnected(bool connected);
    static std::string UserId();

private:
    bool takeLogin();
    void askForMore(Done callback);
};
