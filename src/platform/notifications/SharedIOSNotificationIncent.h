#pragma once

#include "engine/object/SceneObject.h"

// Offers a bonus for allowing notifications on an Apple device.
// Stand-in: it has no looks, and offers nothing.
class SharedIOSNotificationIncent : public engine::Component {
    REGISTERED;

public:
    static engine::Ref<SharedIOSNotificationIncent> Make();
};
