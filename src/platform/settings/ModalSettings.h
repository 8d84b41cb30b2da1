#pragma once

#include "server/requests/ServerRequest.h"
#include "ui/modals/StackableModal.h"

namespace engine {
class Text;
}
class ToggleStateButton;

// The page behind the top bar's menu button: the player's name and accounts, the switches, and the ways to support,
// privacy, bonus codes, languages and more. Developers find their tools beside the title.
class ModalSettings : public StackableModal {
    REGISTERED;

public:
    static engine::Ref<ModalSettings> Make();

    void stackClose() override;

    void tapNotifs();
    void tapEditName();
    void tapFacebook();
    void tapFacebookOut();
    void tapApple();

    void tapSupport();
    void tapTermsPrivacy();
    void tapFAQ();
    void tapBonusCodes();
    void tapLanguage();
    void tapFriends();
    void tapMoreGames();
    void tapRefer();
    void tapAchievements();

    // For developers; for anybody else they do nothing.
    void tapLevelEditor();
    void tapLevelApprove();
    void tapAssetViewer();
    void tapAdDebugger();
    void tapResetNotifPref();

private:
    void showPlayer();
    void showAccounts();
    void showEntries();
    void setUpSwitches();
    void askForPermission();
    void switchNotifications(bool on);
    std::function<void(bool)> pauseUntilConnected();
    void reloadWhenInFront();
    ServerRequest::Callback successOrReason(ServerRequest::Callback succeeded);

    Object facebook;
    Object facebookConnected;
    Object buttonFacebook;
    Object apple;
    Object appleConnected;
    Object buttonApple;
    Object buttonLanguage;
    Object buttonFAQ;
    Object developerTools;
    engine::Ref<ToggleStateButton> buttonSound;
    engine::Ref<ToggleStateButton> buttonMusic;
    engine::Ref<ToggleStateButton> toastButtonToggle;
    engine::Ref<ToggleStateButton> buttonNotifs;
    engine::Ref<engine::Text> name;
    engine::Ref<engine::Text> userId;
    engine::Ref<engine::Text> version;
    engine::Ref<engine::Text> build;
};
