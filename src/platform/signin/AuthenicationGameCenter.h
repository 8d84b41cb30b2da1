#pragma once

#include "platform/signin/Authenication.h"

// The games service of Apple's phones, asked once a process. It is known not to answer at times: after eight seconds
// the run goes on without it, and after three such starts the game asks no more.
class PublishingEngine::AuthenicationGameCenter final : public Authenication {
public:
    explicit AuthenicationGameCenter(bool prompt) : Authenication(AuthenticationPlatform::GameCenter, prompt) {}
    void authenticate(Done callback) override;

    static ConnectedState State();

private:
    void ask();
    void finish(std::string userId);

    Done _callback;
    bool _working = false; // until the service answers or the time is up
};
