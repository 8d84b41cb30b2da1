#pragma once

#include "core/states/MonoStateMachine.h"

class MarrowenML;
class MLDisplay;

// A panel of the welcome screen on Apple's phones. It offers the reward of the setting "notif_incent" for allowing
// notifications, and shows nothing when they are allowed already.
class SharedIOSNotificationIncent : public MonoStateMachine {
    REGISTERED;

public:
    static engine::Ref<SharedIOSNotificationIncent> Make();

    void tapPrompt();

protected:
    void onCreation() override;

private:
    struct ParentState;
    struct StateNotAvailable;
    struct StateAlreadyAsked;
    struct StateNeverAsked;
    struct StateJustAsked; // the system's question is up, or was answered with no
    struct StateBecameRegistered;

    void prompt();

    engine::Ref<MLDisplay> reward;
    std::shared_ptr<MarrowenML> payout;
};
