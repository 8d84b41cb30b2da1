#pragma once

#include "engine/object/Ref.h"
#include "platform/notifications/NotificationProvider.h"

class CrmNotificationReceiver;

// The provider over `engine::PushMessages`: tells the service who plays, and the game server the device's token.
class NotifProviderCrm final : public NotificationProvider {
public:
    void initialize() override;
    void promptForPushNotificationsWithUserResponse(std::function<void(bool allowed)> callback) override;
    void userDidProvideConsent(bool consent) override;
    void enableInAppMessages() override;
    void disableInAppMessages() override;

private:
    static void takeToken(const std::string &token);

    engine::Ref<CrmNotificationReceiver> receiverObject;
};
