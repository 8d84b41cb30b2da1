#pragma once

#include "engine/object/SceneObject.h"

// The table: the parent of all table cards. Its middle is the origin of a level's layout, and its units are the
// layout's. It scales itself so that the field fits between the top bar and the piles on every screen.
class SharedPlayArea : public engine::Component {
    REGISTERED;

public:
    static engine::Ref<SharedPlayArea> Make();
};
