#pragma once

#include "engine/object/Component.h"

// The frame around the room that a game has for its cards, beneath all else on the level editor's interface layer.
class SharedLevelEditorSafeZone : public engine::Component {
    REGISTERED;

public:
    static engine::Ref<SharedLevelEditorSafeZone> Make();
};
