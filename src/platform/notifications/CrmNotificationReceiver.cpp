/*
 * Repeats the push service's two events as its own, so that the provider can listen to this
 * object, which sits in a layer that scene loads leave alone.
 */
#include "platform/notifications/CrmNotificationReceiver.h"

#include "engine/object/Register.h"
#include "ui/canvas/CanvasManager.h"

using namespace engine;

REGISTER(CrmNotificationReceiver, Component) {}

void CrmNotificationReceiver::created() {
    PushMessages &service = Service<PushMessages>::get();
    listen(service.onReceived, [this](const PushMessages::Message &message) { onPushNotifReceived.raise(message); });
    listen(service.onOpened, [this](const PushMessages::Message &message) { onPushNotifOpened.raise(message); });
}

void CrmNotificationReceiver::started() {
    TransformExtensions::SetCanvasLayer(object(), CanvasManager::Layer::DoNotDestroy);
}
