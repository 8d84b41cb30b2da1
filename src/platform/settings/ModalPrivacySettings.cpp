/*
 * Shows the player's privacy choices as three state machines, for targeted ads, analytics and
 * notifications, and changes them on a tap. The ads and notifications choices are read from the
 * player's personal columns and sent to the game server; once it answers, the button is drawn
 * again from the column and not from the tap. The analytics choice is left to the service's own
 * web page. Opting out of the terms leads back to the welcome scene.
 */
#include "platform/settings/ModalPrivacySettings.h"

#include "core/config/Config.h"
#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "core/device/DeviceActions.h"
#include "data/player/User.h"
#include "data/tables/LocalizationLoader.h"
#include "engine/object/Register.h"
#include "engine/services/UsageAnalytics.h"
#include "platform/ads/AdPlayer.h"
#include "platform/notifications/NotificationWrapper.h"
#include "platform/settings/ModalSettings.h"
#include "server/commands/catalogue/SessionCommands.h"
#include "server/commands/catalogue/ShopCommands.h"
#include "server/commands/catalogue/SocialCommands.h"
#include "ui/dialogs/Asking.h"
#include "ui/dialogs/ModalMessage.h"

using namespace engine;

static int personal(std::string_view column) {
    return Game::Me()->personal()->getInt(column);
}

REGISTER(ModalPrivacySettings, MonoModal) {
    field("notificationsArea", &ModalPrivacySettings::notificationsArea).required();
    field("targetedAdsArea", &ModalPrivacySettings::targetedAdsArea).required();
    field("buttonTerms", &ModalPrivacySettings::buttonTerms).required();
    field("buttonPrivacy", &ModalPrivacySettings::buttonPrivacy).required();
    field("analyticsStateMachine", &ModalPrivacySettings::analyticsStateMachine).required();
    field("targetAdsOptOutMachine", &ModalPrivacySettings::targetAdsOptOutMachine).required();
    field("notifOptOutMachine", &ModalPrivacySettings::notifOptOutMachine).required();
    method("tapTargetedAds", &ModalPrivacySettings::tapTargetedAds);
    method("tapOutNotifications", &ModalPrivacySettings::tapOutNotifications);
    method("tapOutEngineAnalytics", &ModalPrivacySettings::tapOutEngineAnalytics);
    method("tapOutVostrand", &ModalPrivacySettings::tapOutVostrand);
    method("tapTOS", &ModalPrivacySettings::tapTOS);
    method("tapPP", &ModalPrivacySettings::tapPP);
    state<StateLoading>("StateLoading");
    state<StateOptOut>("StateOptOut");
    state<StateOptedOut>("StateOptedOut");
}

Ref<ModalPrivacySettings> ModalPrivacySettings::Make() {
    const auto modal = open<ModalPrivacySettings>("modal/modalPrivacySettings");
    modal->prepare();
    return modal;
}

void ModalPrivacySettings::prepare() {
    const HardwarePlatform hardware = Config::HardwarePlatform();
    // Notifications are offered on phones alone, targeted ads everywhere but in the browser.
    notificationsArea->setActive(hardware == HardwarePlatform::Android || hardware == HardwarePlatform::iOS);
    targetedAdsArea->setActive(hardware != HardwarePlatform::WebGL);
    // An empty address hides the button, so `tapTOS` and `tapPP` open it without a test.
    buttonTerms->setActive(!Helpers::settingString("tos_url").empty());
    buttonPrivacy->setActive(!Helpers::settingString("pp_url").empty());
    determineTargetedAds();
    // Taken from the service when the dialog opens; `tapOutEngineAnalytics` opens a page and
    // doesn't itself move this button.
    OnOptOutStatus(Service<UsageAnalytics>::get().isOptedOut());
    updateNotificationButton();
}

void ModalPrivacySettings::show(MonoStateMachine &machine, bool optedOut) {
    if (optedOut)
        machine.toState<StateOptedOut>();
    else
        machine.toState<StateOptOut>();
}

void ModalPrivacySettings::determineTargetedAds() {
    // Only 1 counts as opted out; a column of 0 gives StateOptOut, whose tap opts out.
    show(*targetAdsOptOutMachine, personal("targeted_ads_opted_out") == 1);
}

void ModalPrivacySettings::OnOptOutStatus(bool optedOut) {
    show(*analyticsStateMachine, optedOut);
}

// This machine's states are named the other way round; so are its looks in the template.
void ModalPrivacySettings::updateNotificationButton() {
    // A column of 0, notifications wanted, gives StateOptedOut, and 1 gives StateOptOut.
    show(*notifOptOutMachine, personal("optout_notif") == 0);
}

// The services hear of the answer also when the dialog has closed meanwhile.
void ModalPrivacySettings::tapTargetedAds() {
    // A request is under way until the answer brings the button back out of loading.
    if (targetAdsOptOutMachine->isIn<StateLoading>())
        return;
    const auto answered = [self = Ref(this)](const auto &) {
        // Reads the column afresh instead of assuming that the change went through: 0 gives
        // consent, any other value withholds it.
        AdPlayer::SetTargetedAdsConsent(personal("targeted_ads_opted_out") == 0);
        if (self)
            self->determineTargetedAds();
    };
    // The state must be read before the next line changes it, since loading would make the test
    // false for both choices.
    ServerBase::VideoAdPermission(targetAdsOptOutMachine->isIn<StateOptOut>(), Asking::orMessage(answered));
    targetAdsOptOutMachine->toState<StateLoading>();
}

void ModalPrivacySettings::tapOutNotifications() {
    // Remembered before sending, because the column may have changed by the time of the answer.
    const bool optsOut = personal("optout_notif") == 0;
    notifOptOutMachine->toState<StateLoading>();
    // Applied at once and taken back if the server refuses. With the column at 0, consent goes to
    // false now, and to true again on a failure.
    NotificationWrapper::UserDidProvideConsent(!optsOut);
    const auto answered = [self = Ref(this), optsOut](const ServerRequest::Ref &request) {
        if (!request->succeeded())
            NotificationWrapper::UserDidProvideConsent(optsOut);
        if (self)
            self->updateNotificationButton();
    };
    ServerBase::NotifOptStatus(int(optsOut), Asking::orMessage(answered));
}

void ModalPrivacySettings::tapOutEngineAnalytics() {
    Service<UsageAnalytics>::get().privacyPage(this, [](const std::string &address, const std::string &error) {
        if (error.empty())
            return Helpers::OpenUrl(address);
        log::warning("Failed to get data privacy page URL: " + error);
        ModalMessage::Make(LocalizationLoader::GetLocalized("Source.PRIVACY_NO_PAGE"));
    });
}

void ModalPrivacySettings::tapOutVostrand() {
    Asking::confirmAndSend(
        *this, LocalizationLoader::GetLocalized("Source.OPT_OUT_CONFIRM"),
        [](Asking::Answer answer) { ServerBase::TermsOptOut{std::move(answer)}; },
        [this](const auto &) { afterOptOut(); });
}

void ModalPrivacySettings::afterOptOut() {
    // Withdrawn whatever the notifications button says.
    NotificationWrapper::UserDidProvideConsent(false);
    close();
    // The settings dialog, if open, goes as well, before the scene is reloaded.
    CloseModalsOfType<ModalSettings>();
    Game::Singleton()->reloadScene("contextWelcome"); // so that nothing of the town is left
}

void ModalPrivacySettings::tapTOS() {
    Helpers::OpenUrl(Helpers::settingString("tos_url"));
}

void ModalPrivacySettings::tapPP() {
    Helpers::OpenUrl(Helpers::settingString("pp_url"));
}
