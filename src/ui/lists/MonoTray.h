#pragma once

#include "engine/object/BoundEvent.h"
#include "engine/object/Template.h"

class MarrowenRow;
class TypeRow;

// A list of cells.
// Stand-in: only what animations and receivers need of it.
class MonoTray : public engine::Component {
    REGISTERED;

public:
    engine::Ref<engine::SceneObject> addDefaultChicklet();
    void fillWith(const std::vector<std::shared_ptr<MarrowenRow>> & /*rows*/) {}
    void fillWith(const std::vector<std::shared_ptr<TypeRow>> & /*typeRows*/, bool /*useDefault*/) {}
    void fillWith(const engine::ValueList & /*list*/) {}

    engine::Ref<engine::Template> ChickletTemplateDefault;
    engine::BoundEvent<engine::Ref<engine::SceneObject>> OnAdd;
};
