#pragma once

#include "platform/notifications/NotificationPayload.h"

#include <functional>

// The base of the game's link to a push service. `NotificationWrapper` owns the one that is in use.
class NotificationProvider {
public:
    enum class NotificationPermission { NotDetermined, Denied, Authorized };

    virtual ~NotificationProvider() = default;

    virtual void initialize();
    // Follows from the player's consent and from the answer to the prompt; the system itself isn't asked.
    virtual NotificationPermission getPermissionState() const { return permission; }
    // The first one that is opened within three seconds of `initialize` is taken to have started the game.
    virtual void notificationOpened(const NotificationPayload &payload);
    virtual void notificationReceived(const NotificationPayload &payload);
    virtual void promptForPushNotificationsWithUserResponse(std::function<void(bool allowed)> callback) = 0;
    virtual void userDidProvideConsent(bool consent) = 0;
    virtual void enableInAppMessages() = 0;
    virtual void disableInAppMessages() = 0;

protected:
    static void invokeRegister(std::string pushToken, std::string playerId);

    NotificationPermission permission = NotificationPermission::NotDetermined;

private:
    double initTime = 0;
};
