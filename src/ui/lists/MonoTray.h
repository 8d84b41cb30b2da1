#pragma once

#include "engine/object/BoundEvent.h"
#include "engine/object/Template.h"

// A list of cells.
// Stand-in: only what animations need of it.
class MonoTray : public engine::Component {
    REGISTERED;

public:
    engine::Ref<engine::SceneObject> addDefaultChicklet();

    engine::Ref<engine::Template> ChickletTemplateDefault;
    engine::BoundEvent<engine::Ref<engine::SceneObject>> OnAdd;
};
