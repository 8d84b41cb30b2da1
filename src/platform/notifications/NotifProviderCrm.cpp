#include "platform/notifications/NotifProviderCrm.h"

#include "core/contexts/Game.h"
#include "core/start/BootStrap.h"
#include "data/player/User.h"
#include "data/rows/Marrowen.h"
#include "data/rows/MarrowenAuthority.h"
#include "engine/device/Preferences.h"
#include "platform/notifications/CrmNotificationReceiver.h"
#include "platform/session/PublishingEngineKeyTracker.h"

using namespace engine;

namespace {

constexpr float secondsForSignIn = 10;
constexpr const char *allowedPreference = "push_allowed"; // the player said yes to the system's question

PushMessages &service() {
    return Service<PushMessages>::get();
}

// Apple's phones show no notification before that.
bool awaitsSystemQuestion() {
    return Config::DistributionPlatform() == DistributionPlatform::AppleAppStore &&
           !Preferences::has(allowedPreference);
}

void tellWhoPlays() {
    if (const auto me = Game::Me())
        service().setUser(me->id());
}

// False before the player has signed in.
bool sendKeys() {
    if (Marrowen::GetAuthority(Marrowen::AuthorityType::Server).auth.empty())
        return false;
    PublishingEngineKeyTracker{nullptr};
    return true;
}

// On Apple's phones a bonus code comes as the end of a link.
NotificationPayload payloadOf(const PushMessages::Message &message) {
    NotificationPayload payload{message.data.deepCopy(), message.body};
    const std::string link = payload.data["ab_uri"].text();
    if (Config::DistributionPlatform() == DistributionPlatform::AppleAppStore && link.find("bonusCode") != link.npos)
        payload.data.set("bonusCode", link.substr(link.rfind('/') + 1));
    return payload;
}

} // namespace

void NotifProviderCrm::initialize() {
    NotificationProvider::initialize();
    receiverObject = SceneObject::make("CrmNotificationReceiver")->add<CrmNotificationReceiver>();
    // A provider lives as long as the process.
    receiverObject->onPushNotifReceived.listen(
        nobody, [this](const PushMessages::Message &message) { notificationReceived(payloadOf(message)); });
    receiverObject->onPushNotifOpened.listen(
        nobody, [this](const PushMessages::Message &message) { notificationOpened(payloadOf(message)); });
    service().onToken.listen(nobody, &takeToken);
    service().start();
    if (BootStrap::Complete())
        tellWhoPlays();
    else
        BootStrap::OnComplete().listen(nobody, tellWhoPlays);
}

// A token that misses both chances travels with the next report of the keys.
void NotifProviderCrm::takeToken(const std::string &token) {
    invokeRegister(token, "");
    if (!sendKeys())
        Game::DelayedCallback(sendKeys, secondsForSignIn);
}

void NotifProviderCrm::promptForPushNotificationsWithUserResponse(std::function<void(bool)> callback) {
    service().askPermission(nobody, [this, callback = std::move(callback)](bool allowed) {
        if (allowed) {
            tellWhoPlays();
            Preferences::set(allowedPreference, 1);
            permission = NotificationPermission::Authorized;
        }
        callback(allowed);
    });
}

void NotifProviderCrm::userDidProvideConsent(bool consent) {
    if (BootStrap::Complete())
        tellWhoPlays(); // another player may have signed in
    service().subscribe(consent);
    using enum NotificationPermission;
    permission = !consent ? Denied : awaitsSystemQuestion() ? NotDetermined : Authorized;
}

void NotifProviderCrm::enableInAppMessages() {
    service().showMessagesInGame(true);
}

void NotifProviderCrm::disableInAppMessages() {
    service().showMessagesInGame(false);
}
