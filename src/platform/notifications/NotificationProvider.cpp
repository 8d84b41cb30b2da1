/*
 * Passes what a push service reports on to `NotificationWrapper`, and decides which opened
 * notification counts as the launch.
 */
#include "platform/notifications/NotificationProvider.h"

#include "data/rows/Reading.h"
#include "engine/base/Time.h"
#include "platform/notifications/NotificationWrapper.h"

using namespace engine;

static constexpr double secondsOfLaunch = 3;

void NotificationProvider::initialize() {
    initTime = Time::utc();
}

void NotificationProvider::notificationOpened(const NotificationPayload &payload) {
    // With `initialize` at second 100, one opened at 102 is kept as the launch, one at 104 isn't.
    // It is kept before the event is raised, so listeners can already read it.
    if (!NotificationWrapper::LaunchNotification() && Time::utc() - initTime <= secondsOfLaunch)
        NotificationWrapper::SetLaunchNotif(payload, reading::integer(payload.data["notifType"]));
    NotificationWrapper::NotificationOpened(payload);
}

void NotificationProvider::notificationReceived(const NotificationPayload &payload) {
    NotificationWrapper::NotificationReceived(payload);
}

void NotificationProvider::invokeRegister(std::string pushToken, std::string playerId) {
    NotificationWrapper::RegisterForNotifications(std::move(playerId), std::move(pushToken));
}
