#pragma once

#include "core/states/MonoStateMachine.h"

namespace engine {
class Text;
}
class SharedIOSNotificationIncent;

// The first screen of a run. It offers to sign in or to play as a guest, makes sure that the current terms are
// accepted, and then loads the lobby, or the first game for a player who has never won one.
class SharedWelcome : public MonoStateMachine {
    REGISTERED;

public:
    void started() override;

    void tapPlay();
    void tapGuest();
    void tapFacebook();
    void tapApple();
    void tapLikeUs();
    void listPowerupsByRarity(int rarity); // into the log, for developers

protected:
    void onCreation() override;

private:
    struct StateFacebookConnected;
    struct StateFacebookNotConnected;
    struct StateIdle;     // behind the terms dialog
    struct StateQuorvane; // the look for the web game portal
    using Step = void (SharedWelcome::*)();

    static void OnRunParameters(const engine::ValueMap &parameters);

    void showAppleButton();
    void showExtras();
    // Takes the next step once the terms are accepted. Where nobody needs to be asked, it accepts them itself.
    void checkTOS(Step next);
    void askForTerms(Step next);
    void connectToFacebook();
    void afterFacebook(bool connected);
    void connectToApple();
    void toContext();

    Object _devMode;
    Object _facebookLikeUs;
    Object _iosButton;
    engine::Ref<engine::Text> _guestButton; // its label
    engine::Ref<SharedIOSNotificationIncent> _iosNotifs;
    bool _facebooking = false;
    bool _iosLock = false;
};
