#pragma once

#include "engine/base/Event.h"
#include "platform/notifications/NotificationProvider.h"

// Push notifications, as the rest of the game sees them. Only phones have a provider, and only if the setting
// "notification_provider" names one; without it the permission stays undecided, and requests do nothing.
class NotificationWrapper {
public:
    using Permission = NotificationProvider::NotificationPermission;

    // Makes the provider at the first call. The callback always runs.
    static void Initialize(const std::function<void()> &callback);

    static Permission GetPermissionState();
    // Shows the system's own question.
    static void PromptForPushNotificationsWithUserResponse(std::function<void(bool allowed)> callback);
    static void UserDidProvideConsent(bool consent);
    static void EnableInAppMessages();
    static void DisableInAppMessages();

    // How the service knows this device; empty until it has told.
    static const std::string &PlayerId();
    static const std::string &PushToken();
    // The notification that opened the game, and its kind; null and 0 when there was none.
    static const NotificationPayload *LaunchNotification();
    static int LaunchNotifType();
    static engine::Event<NotificationPayload> &OnNotificationOpened();
    static engine::Event<NotificationPayload> &OnNotificationReceived();

    // --- For the provider ---
    static void RegisterForNotifications(std::string playerId, std::string pushToken);
    static void SetLaunchNotif(const NotificationPayload &payload, int type);
    static void NotificationOpened(const NotificationPayload &payload) { OnNotificationOpened().raise(payload); }
    static void NotificationReceived(const NotificationPayload &payload) { OnNotificationReceived().raise(payload); }
};
