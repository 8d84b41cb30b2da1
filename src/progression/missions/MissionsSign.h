#pragma once

#include "engine/object/Component.h"

// The lobby's way to the daily missions. Like the top bar's button, it is hidden unless "missions_active" is set.
class MissionsSign : public engine::Component {
    REGISTERED;

public:
    void tapOpen();
    void started() override;
};
