#pragma once

#include "engine/services/PushMessages.h"

// Notifications that reach the player outside the game.
// Stand-in: it registers with no service, and no notification ever opens the game.
class NotificationWrapper {
public:
    using Payload = engine::PushMessages::Message;

    static void Initialize(const std::function<void()> &callback) { callback(); }
    static void UserDidProvideConsent(bool) {}

    // The notification that opened the game, and its kind; none and 0 when there was none.
    static const Payload *LaunchNotification() { return nullptr; }
    static int LaunchNotifType() { return 0; }
    // While the game runs.
    static engine::Event<Payload> &OnNotificationOpened() {
        return engine::Service<engine::PushMessages>::get().onOpened;
    }
};
