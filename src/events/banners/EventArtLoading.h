#pragma once

#include "engine/object/Component.h"

// Downloads the pictures of the events that are announced or have just begun, so that they are there when the player
// looks. It lies on the lobby's context.
class EventArtLoading : public engine::Component {
    REGISTERED;

public:
    void started() override;
};
