#pragma once

#include "engine/object/SceneObject.h"

// The rectangle that is seen while a box is drawn around stacks. Whoever makes it destroys it.
class SharedSelectionBox : public engine::Component {
    REGISTERED;

public:
    static engine::Ref<SharedSelectionBox> Make();

    // Two opposite corners, in screen pixels.
    void updateSelectionBox(glm::vec2 startPos, glm::vec2 currentPos);
};
