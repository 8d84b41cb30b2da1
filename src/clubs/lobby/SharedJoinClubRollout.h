#pragma once

#include "engine/object/Component.h"

// The invitation to join a club, on the lobby's club tile. It goes as soon as the player has one.
class SharedJoinClubRollout : public engine::Component {
    REGISTERED;

public:
    static engine::Ref<SharedJoinClubRollout> Make();

    void started() override;
};
