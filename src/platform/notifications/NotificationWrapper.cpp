/*
 * Holds the push state of the process and stands between the game and its provider. Requests go
 * down to the provider, if there is one; tokens and notifications come back up through the
 * functions for the provider, which store them or raise the events. `Initialize` has to run before
 * requests have an effect.
 */
#include "platform/notifications/NotificationWrapper.h"

#include "core/config/Config.h"
#include "core/config/Settings.h"
#include "engine/base/Static.h"
#include "platform/notifications/NotifProviderCrm.h"

#include <optional>

using namespace engine;

namespace {

// What the static functions share. `Provider` stays null until `Initialize` has made one, so each
// request checks it first.
struct Process {
    bool Initialized = false;
    std::unique_ptr<NotificationProvider> Provider;
    std::string playerId;
    std::string pushToken;
    std::optional<NotificationPayload> launchNotification;
    int launchNotifType = 0;
    Event<NotificationPayload> onOpened;
    Event<NotificationPayload> onReceived;
};
Static<Process> process;

// The name comes from the server, so it can't be that of just any class.
std::unique_ptr<NotificationProvider> makeProvider(std::string_view name) {
    // An unknown or empty name gives null, and the game goes on without a provider.
    return name == "NotifProviderCrm" ? std::make_unique<NotifProviderCrm>() : nullptr;
}

} // namespace

void NotificationWrapper::Initialize(const std::function<void()> &callback) {
    const HardwarePlatform hardware = Config::HardwarePlatform();
    const bool isPhone = hardware == HardwarePlatform::Android || hardware == HardwarePlatform::iOS;
    // The flag is set by the first call on any platform, so a later call doesn't try again, even
    // if the first one made no provider.
    if (!std::exchange(process->Initialized, true) && isPhone) {
        // The provider is stored before it is initialized, so calls that come back here meanwhile
        // find it.
        process->Provider = makeProvider(Helpers::settingString("notification_provider"));
        if (process->Provider)
            process->Provider->initialize();
    }
    callback();
}

NotificationWrapper::Permission NotificationWrapper::GetPermissionState() {
    return process->Provider ? process->Provider->getPermissionState() : Permission::NotDetermined;
}

void NotificationWrapper::PromptForPushNotificationsWithUserResponse(std::function<void(bool)> callback) {
    // Without a provider the callback is dropped unrun, so a caller can't count on an answer.
    if (process->Provider)
        process->Provider->promptForPushNotificationsWithUserResponse(std::move(callback));
}

void NotificationWrapper::UserDidProvideConsent(bool consent) {
    if (process->Provider)
        process->Provider->userDidProvideConsent(consent);
}

void NotificationWrapper::EnableInAppMessages() {
    if (process->Provider)
        process->Provider->enableInAppMessages();
}

void NotificationWrapper::DisableInAppMessages() {
    if (process->Provider)
        process->Provider->disableInAppMessages();
}

const std::string &NotificationWrapper::PlayerId() {
    return process->playerId;
}
const std::string &NotificationWrapper::PushToken() {
    return process->pushToken;
}
const NotificationPayload *NotificationWrapper::LaunchNotification() {
    // Points into the kept value, not at a copy, so a later `SetLaunchNotif` changes what the
    // caller sees.
    return process->launchNotification ? &*process->launchNotification : nullptr;
}
int NotificationWrapper::LaunchNotifType() {
    return process->launchNotifType;
}
Event<NotificationPayload> &NotificationWrapper::OnNotificationOpened() {
    return process->onOpened;
}
Event<NotificationPayload> &NotificationWrapper::OnNotificationReceived() {
    return process->onReceived;
}

// Both values are replaced together. `NotifProviderCrm` passes an empty id, so under it only the
// token is filled.
void NotificationWrapper::RegisterForNotifications(std::string playerId, std::string pushToken) {
    process->playerId = std::move(playerId);
    process->pushToken = std::move(pushToken);
}

// Overwrites whatever is kept; the check that the first one wins is in
// `NotificationProvider::notificationOpened`.
void NotificationWrapper::SetLaunchNotif(const NotificationPayload &payload, int type) {
    process->launchNotification = payload;
    process->launchNotifType = type;
}
