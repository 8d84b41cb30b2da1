#pragma once

#include "engine/value/ValueMap.h"

#include <string>

// One push notification.
struct NotificationPayload {
    engine::ValueMap data; // what the sender added, such as a bonus code
    std::string body;      // the message as it was delivered
};
