#pragma once

#include "engine/object/SceneObject.h"

// A small sign that thanks for a watched advertisement, made from "shared/sharedAdReward". Wherever it is made, it
// moves to the layer of the screens when it starts.
class SharedAdReward : public engine::Component {
    REGISTERED;

public:
    void started() override;
};
