#pragma once

#include "platform/signin/Authenication.h"

// The device itself: always there, so that everybody has a player without doing anything.
class PublishingEngine::AuthenticationDeviceID final : public Authenication {
public:
    explicit AuthenticationDeviceID(bool prompt) : Authenication(AuthenticationPlatform::DeviceID, prompt) {}
    void authenticate(Done callback) override;

    // The name by which the game server knows a device. It must never change, or its player is lost.
    static std::string digestOf(std::string_view deviceId);
};
