#include "platform/settings/ModalSettings.h"

#include "clubs/chat/SharedChatClient.h"
#include "contract/Profiles.h"
#include "core/config/Config.h"
#include "core/config/SettingId.h"
#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "data/tables/LocalizationLoader.h"
#include "data/tables/TypeSelect.h"
#include "editor/approval/ApprovalPlay.h"
#include "editor/levels/LevelSaver.h"
#include "engine/device/Device.h"
#include "engine/device/Folder.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "engine/services/VideoAds.h"
#include "engine/text/Text.h"
#include "engine/value/Convert.h"
#include "engine/value/Json.h"
#include "events/viewer/ModalAssetViewer.h"
#include "platform/analytics/AnalyticsWrapper.h"
#include "platform/notifications/NotificationChoice.h"
#include "platform/notifications/NotificationWrapper.h"
#include "platform/settings/ModalBonusCode.h"
#include "platform/settings/ModalLanguageSelect.h"
#include "platform/settings/ModalMoreGames.h"
#include "platform/settings/ModalPrivacySettings.h"
#include "platform/settings/ModalSupport.h"
#include "platform/signin/AuthenticationApple.h"
#include "platform/signin/AuthenticationFacebook.h"
#include "postgame/payouts/PayoutHold.h"
#include "progression/achievements/ModalAchievements.h"
#include "server/commands/catalogue/EditorCommands.h"
#include "server/commands/catalogue/ShopCommands.h"
#include "server/commands/catalogue/SocialCommands.h"
#include "ui/animation/PolishingTransition.h"
#include "ui/bars/ScreensByName.h"
#include "ui/controls/ToggleStateButton.h"
#include "ui/dialogs/Asking.h"
#include "ui/dialogs/ModalMessage.h"
#include "ui/dialogs/ModalSetField.h"
#include "ui/input/ModalBlocker.h"
#include "ui/modals/ModalStack.h"
#include "ui/sound/MusicPlayer.h"
#include "ui/sound/SoundPlayer.h"

using namespace engine;

namespace {

using Permission = NotificationWrapper::Permission;

constexpr const char *lobby = "contextMain";
constexpr int longestName = 32, shortestName = 4;

int personal(std::string_view column) {
    return Game::Me()->personal()->getInt(column);
}

bool isAppleBuild() {
    return Config::DistributionPlatform() == DistributionPlatform::AppleAppStore;
}

void push(const Ref<StackableModal> &screen) {
    ModalStack::Show(screen);
}

// Whoever builds a release puts this file among the assets.
std::string buildNumber() {
    const auto manifest = Folder::resources().read("buildManifest.json");
    return manifest ? convert::toText(json::decode(*manifest)["buildNumber"]) : "0";
}

// In the privacy settings, which lie a tap away.
bool isPushRefused() {
    return personal("optout_notif") != 0;
}

bool areNotificationsOn() {
    if (isPushRefused())
        return false;
    const Permission permission = isAppleBuild() ? NotificationWrapper::GetPermissionState() : Permission::Authorized;
    if (permission == Permission::NotDetermined)
        return NotificationChoice::isSwitchedOn();
    return permission == Permission::Authorized && personal("notifs_disabled") == 0;
}

void toggleSound(bool on, const Ref<ToggleStateButton> &) {
    SoundPlayer::setMute(!on);
}
void toggleMusic(bool on, const Ref<ToggleStateButton> &) {
    MusicPlayer::setMute(!on);
}
void toggleToasts(bool on, const Ref<ToggleStateButton> &button) {
    ServerBase::ToastsSet(on ? 0 : 1, Asking::orSwitchBack(*button));
}

void tellThatNoneCanCome() {
    ModalMessage::Make(LocalizationLoader::GetLocalized("Source.NOTIFICATIONS_NOT_ALLOWED"));
}

} // namespace

REGISTER(ModalSettings, StackableModal) {
    field("facebook", &ModalSettings::facebook).required();
    field("facebookConnected", &ModalSettings::facebookConnected).required();
    field("buttonFacebook", &ModalSettings::buttonFacebook).required();
    field("apple", &ModalSettings::apple).required();
    field("appleConnected", &ModalSettings::appleConnected).required();
    field("buttonApple", &ModalSettings::buttonApple).required();
    field("buttonLanguage", &ModalSettings::buttonLanguage).required();
    field("buttonFAQ", &ModalSettings::buttonFAQ).required();
    field("developerTools", &ModalSettings::developerTools).required();
    field("buttonSound", &ModalSettings::buttonSound).required();
    field("buttonMusic", &ModalSettings::buttonMusic).required();
    field("toastButtonToggle", &ModalSettings::toastButtonToggle).required();
    field("buttonNotifs", &ModalSettings::buttonNotifs).required();
    field("name", &ModalSettings::name).required();
    field("userId", &ModalSettings::userId).required();
    field("version", &ModalSettings::version).required();
    field("build", &ModalSettings::build).required();
    method("Make", &ModalSettings::Make);
    method("tapNotifs", &ModalSettings::tapNotifs);
    method("tapEditName", &ModalSettings::tapEditName);
    method("tapFacebook", &ModalSettings::tapFacebook);
    method("tapFacebookOut", &ModalSettings::tapFacebookOut);
    method("tapApple", &ModalSettings::tapApple);
    method("tapSupport", &ModalSettings::tapSupport);
    method("tapTermsPrivacy", &ModalSettings::tapTermsPrivacy);
    method("tapFAQ", &ModalSettings::tapFAQ);
    method("tapBonusCodes", &ModalSettings::tapBonusCodes);
    method("tapLanguage", &ModalSettings::tapLanguage);
    method("tapFriends", &ModalSettings::tapFriends);
    method("tapMoreGames", &ModalSettings::tapMoreGames);
    method("tapRefer", &ModalSettings::tapRefer);
    method("tapAchievements", &ModalSettings::tapAchievements);
    method("tapLevelEditor", &ModalSettings::tapLevelEditor);
    method("tapLevelApprove", &ModalSettings::tapLevelApprove);
    method("tapAssetViewer", &ModalSettings::tapAssetViewer);
    method("tapAdDebugger", &ModalSettings::tapAdDebugger);
    method("tapResetNotifPref", &ModalSettings::tapResetNotifPref);
}

// --- Opening and closing ---

Ref<ModalSettings> ModalSettings::Make() {
    const auto modal = open<ModalSettings>("modal/modalSettings");
    modal->showPlayer();
    modal->listen(Game::Me()->defaultRow()->onUpdate, [modal](const auto &) { modal->showPlayer(); });
    modal->showAccounts();
    modal->showEntries();
    modal->setUpSwitches();
    modal->version->setText(Config::FullVersion());
    modal->build->setText(buildNumber());
    return modal;
}

void ModalSettings::showPlayer() {
    name->setText(Game::Me()->name());
    userId->setText(Game::Me()->id());
    processAndDispatch(ValueMap{{"portrait", Game::Me()->id()}});
}

void ModalSettings::showAccounts() {
    facebook->setActive(Config::DistributionPlatform() != DistributionPlatform::FacebookCanvas);
    facebookConnected->setActive(PublishingEngine::AuthenticationFacebook::Connected());
    buttonFacebook->setActive(!PublishingEngine::AuthenticationFacebook::Connected());
    apple->setActive(isAppleBuild());
    appleConnected->setActive(PublishingEngine::AuthenticationApple::Connected());
    buttonApple->setActive(!PublishingEngine::AuthenticationApple::Connected());
}

void ModalSettings::showEntries() {
    const bool isDeveloper = Game::Me()->isDev();
    developerTools->setActive(isDeveloper);
    buttonLanguage->setActive(isDeveloper || Helpers::settingBool(SettingId::LanguagesForAll, false));
    buttonFAQ->setActive(TypeSelect::Select("settings", SettingId::FaqAddress) != nullptr);
}

void ModalSettings::setUpSwitches() {
    buttonSound->toggleStateSilent(!SoundPlayer::Mute());
    buttonMusic->toggleStateSilent(!MusicPlayer::Mute());
    toastButtonToggle->toggleStateSilent(personal("enabled_toast") == 0);
    buttonNotifs->toggleStateSilent(areNotificationsOn());
    listen(buttonSound->onToggleStateChanged, toggleSound);
    listen(buttonMusic->onToggleStateChanged, toggleMusic);
    listen(toastButtonToggle->onToggleStateChanged, toggleToasts);
    listen(Game::Me()->personal()->onUpdate, [this, wasRefused = isPushRefused()](const auto &) mutable {
        if (std::exchange(wasRefused, isPushRefused()) != isPushRefused())
            buttonNotifs->toggleStateSilent(areNotificationsOn());
    });
}

void ModalSettings::stackClose() {
    interactabilityPause();
    object().componentBelow<PolishingTransition>()->playExit([this] { close(); });
}

// --- Notifications ---

void ModalSettings::tapNotifs() {
    if (buttonNotifs->toggleState())
        Asking::confirm(*this, LocalizationLoader::GetLocalized("Source.NOTIFICATION_OFF_CONFIRM"),
                        [this] { switchNotifications(false); });
    else if (isPushRefused())
        tellThatNoneCanCome();
    else if (!isAppleBuild() || NotificationWrapper::GetPermissionState() == Permission::Authorized)
        switchNotifications(true);
    else
        Asking::confirm(*this, LocalizationLoader::GetLocalized("Source.REGISTER_FOR_PUSH_NOTIFICATIONS"),
                        [this] { askForPermission(); });
}

void ModalSettings::askForPermission() {
    AnalyticsWrapper::PushNotificationEnable();
    NotificationChoice::setAccepted(true);
    NotificationWrapper::PromptForPushNotificationsWithUserResponse([self = Ref(this)](bool allowed) {
        if (!allowed)
            return tellThatNoneCanCome();
        self ? self->switchNotifications(true) : NotificationChoice::switchTo(true);
        ServerBase::IOSNotifBonus{PayoutHold::Answer()};
    });
}

void ModalSettings::switchNotifications(bool on) {
    buttonNotifs->setToggleState(on);
    NotificationChoice::switchTo(on, Asking::orSwitchBack(*buttonNotifs));
}

// --- Name and accounts ---

void ModalSettings::tapEditName() {
    const auto save = [](const std::string &chosen) {
        ServerBase::SetName(chosen, ProfileMethod::ByPlayer, Asking::orMessage());
    };
    ModalSetField::Make(Game::Me()->name(), LocalizationLoader::GetLocalized("Source.SET_NAME"), save,
                        ModalSetField::EditType::SingleLine, longestName, shortestName, true)
        ->focus();
}

// Or a second tap would begin a second sign-in.
std::function<void(bool)> ModalSettings::pauseUntilConnected() {
    return [resume = interactabilityPause()](bool) { resume(); };
}

void ModalSettings::tapFacebook() {
    PublishingEngine::FacebookConnect(lobby, pauseUntilConnected());
}

void ModalSettings::tapFacebookOut() {
    if (PublishingEngine::AuthenticationFacebook::Connected())
        PublishingEngine::FacebookDisconnect(lobby, nullptr);
}

void ModalSettings::tapApple() {
    PublishingEngine::ForcePromptConnect(PublishingEngine::AuthenticationPlatform::Apple, lobby, pauseUntilConnected());
}

// --- The ways on ---

void ModalSettings::tapSupport() {
    push(ModalSupport::Make());
}

void ModalSettings::tapTermsPrivacy() {
    ModalPrivacySettings::Make();
}

void ModalSettings::tapFAQ() {
    Device::open(Helpers::settingString(SettingId::FaqAddress));
}

void ModalSettings::tapBonusCodes() {
    ModalBonusCode::Make();
}

// A player who has left the page while the server took its time isn't fetched out of a game: texts follow by
// themselves.
void ModalSettings::tapLanguage() {
    ModalLanguageSelect::Make([self = Ref(this)](int language) {
        if (!LocalizationLoader::ValidLanguage(language))
            return;
        LocalizationLoader::ChangeLanguage(language, [self, language] {
            if (LocalizationLoader::MyLanguage() != language)
                ModalMessage::Make(LocalizationLoader::GetLocalized("Source.SOMETHING_WENT_WRONG"));
            else if (self)
                self->reloadWhenInFront();
        });
    });
}

// The player may be writing on a page that was opened meanwhile, or in the chat.
void ModalSettings::reloadWhenInFront() {
    constexpr float glance = 0.2f;
    const auto chat = SharedChatClient::Singleton();
    if (OpenModals().back().handle() == handle() && !ModalBlocker::IsAnyShadeUp() && !(chat && chat->isOpen()))
        Game::Singleton()->reloadScene(lobby);
    else
        after(glance, this, [this] { reloadWhenInFront(); });
}

void ModalSettings::tapMoreGames() {
    push(ModalMoreGames::Make());
}

void ModalSettings::tapFriends() {
    push(makeScreen("ModalFriends"));
}

void ModalSettings::tapRefer() {
    push(makeScreen("ModalReferrals", {}));
}

void ModalSettings::tapAchievements() {
    ModalAchievements::Make();
}

// --- For developers ---

// They also read why the server refuses, such as a wrong line in the file of edited levels.
ServerRequest::Callback ModalSettings::successOrReason(ServerRequest::Callback succeeded) {
    return [=, settings = Ref(this), resume = interactabilityPause()](const ServerRequest::Ref &answer) {
        resume();
        if (!answer->succeeded())
            ModalMessage::Make(Asking::refusalOf(*answer) + " " + LevelSaver::ReasonOf(*answer));
        else if (settings)
            succeeded(answer);
    };
}

void ModalSettings::tapLevelEditor() {
    if (!Game::Me()->isDev())
        return;
    Server::EditorOpen{successOrReason([](const auto &) { Game::Singleton()->reloadScene("contextLevelEditor"); })};
}

void ModalSettings::tapLevelApprove() {
    if (Game::Me()->isDev())
        Server::EditorFindNextApprovableLevel(
            0, successOrReason([](const auto &answer) { ApprovalPlay::startFound(*answer); }));
}

void ModalSettings::tapAssetViewer() {
    if (Game::Me()->isDev())
        ModalAssetViewer::Make();
}

void ModalSettings::tapAdDebugger() {
    if (Game::Me()->isDev())
        Service<VideoAds>::get().showDebugger();
}

void ModalSettings::tapResetNotifPref() {
    if (Game::Me()->isDev())
        NotificationChoice::setAccepted(false);
}
