#pragma once

#include "engine/object/Component.h"

// Marks a panel of the level editor: a press on it doesn't reach the table, and no stack can be dropped on it.
class DeadZone : public engine::Component {
    REGISTERED;
};
