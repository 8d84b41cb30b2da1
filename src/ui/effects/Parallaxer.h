#pragma once

#include "engine/object/SceneObject.h"

// Pans the children whose names say how far away they are: "layer_1000" moves as much as the pan but against it,
// "layer_500" half as much, "layer_-500" half as much and with it. Other children stay.
class Parallaxer : public engine::Component {
    REGISTERED;

public:
    // By that way, and to that place; in pixels.
    void pan(glm::vec3 way);
    void setPan(glm::vec3 place);

    void started() override;

private:
    std::vector<std::pair<engine::Ref<engine::SceneObject>, float>> _layers; // each with its factor
};
