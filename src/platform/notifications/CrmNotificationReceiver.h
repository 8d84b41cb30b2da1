#pragma once

#include "engine/object/Component.h"
#include "engine/services/PushMessages.h"

// Takes the push service's messages for `NotifProviderCrm`. Its object outlives the loads of the scene.
class CrmNotificationReceiver : public engine::Component {
    REGISTERED;

public:
    void created() override;
    void started() override;

    engine::Event<engine::PushMessages::Message> onPushNotifReceived;
    engine::Event<engine::PushMessages::Message> onPushNotifOpened;
};
