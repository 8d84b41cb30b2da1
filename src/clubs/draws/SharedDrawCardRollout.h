#pragma once

#include "engine/object/Component.h"

// Invites the player to draw a first club card, and goes once that is done.
class SharedDrawCardRollout : public engine::Component {
    REGISTERED;

public:
    static engine::Ref<SharedDrawCardRollout> Make();

    void started() override;
};
