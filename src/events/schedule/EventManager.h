#pragma once

#include "engine/object/Component.h"

// Marks the context in which the live events present themselves. It does nothing.
class EventManager : public engine::Component {
    REGISTERED;
};
