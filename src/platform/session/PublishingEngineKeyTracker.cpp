/*
 * Collects the identifiers that are at hand, packs them as JSON in Base64 and posts them in one
 * request. A service without a login or a push token adds no keys, and the request goes out even
 * when the map is empty.
 */
#include "platform/session/PublishingEngineKeyTracker.h"

#include "engine/services/SocialNetwork.h"
#include "engine/value/Digest.h"
#include "engine/value/Json.h"
#include "platform/notifications/NotificationWrapper.h"
#include "server/requests/ServerRequest.h"

using namespace engine;

static ValueMap keys() {
    ValueMap keys;
    if (const SocialNetwork &network = Service<SocialNetwork>::get(); network.isLoggedIn()) {
        keys.set("fb_token", network.accessToken());
        keys.set("fb_uid", network.userId());
    }
    // The token alone decides; the id is sent along without a test of its own.
    if (!NotificationWrapper::PushToken().empty()) {
        keys.set("android_notif_token", NotificationWrapper::PushToken());
        keys.set("android_notif_id", NotificationWrapper::PlayerId());
    }
    return keys;
}

PublishingEngineKeyTracker::PublishingEngineKeyTracker(std::function<void()> callback) {
    const auto answered = [callback = std::move(callback)](const ServerRequest::Ref &) {
        if (callback)
            callback();
    };
    ServerRequest::Send("PESaveKeys", answered, {{"payload", digest::base64Encode(json::encode(keys()))}});
}
