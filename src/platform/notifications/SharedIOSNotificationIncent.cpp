#include "platform/notifications/SharedIOSNotificationIncent.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(SharedIOSNotificationIncent, Component) {}

Ref<SharedIOSNotificationIncent> SharedIOSNotificationIncent::Make() {
    return SceneObject::make("sharedIOSNotificationIncent")->add<SharedIOSNotificationIncent>();
}
