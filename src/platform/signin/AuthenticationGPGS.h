#pragma once

#include "platform/signin/Authenication.h"

// The games service of Google's phones, asked once a process: later runs get the same answer.
class PublishingEngine::AuthenticationGPGS final : public Authenication {
public:
    explicit AuthenticationGPGS(bool prompt) : Authenication(AuthenticationPlatform::GooglePlayGameServices, prompt) {}
    void authenticate(Done callback) override;

    static ConnectedState State();
};
