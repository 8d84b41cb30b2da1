#pragma once

#include "engine/object/Component.h"

// Puts up the lobby's decoration for each event that the player has joined: the "lobby_icon_prefab" of its own theme.
// It lies on the object of the `EventSync`.
class EventTemplateInvoker : public engine::Component {
    REGISTERED;

public:
    void started() override;
};
