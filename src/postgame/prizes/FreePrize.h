#pragma once

#include "core/states/MonoStateMachine.h"
#include "server/requests/ServerRequest.h"

// The base of the prizes that come round again and again in the lobby. It counts down in `StateNotReady`, offers its
// button in `StateReady`, and in `StateCollecting` has the server pay and shows the payout. A prize says when it is
// ready and which command collects it; its template is built on "prizes/prize".
class FreePrize : public MonoStateMachine {
    REGISTERED;

public:
    void tapCollect();

    void started() override;

protected:
    void detectState();

    virtual bool isReady() const = 0;
    virtual void showCountdown() = 0;
    virtual void collect(ServerRequest::Callback answer) = 0;
    virtual void refused() {}

private:
    struct StateNotReady : MonoState {};
    struct StateReady : MonoState {};
    struct StateCollecting : MonoState {};
};
