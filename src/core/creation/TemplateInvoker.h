#pragma once

#include "engine/object/Template.h"

// Adds an instance of a template to the scene for as long as its own object exists.
class TemplateInvoker : public engine::Component {
    REGISTERED;

public:
    const engine::Ref<engine::SceneObject> &target() const { return _target; }

    void created() override;
    void destroyed() override;

private:
    engine::Ref<engine::Template> _template;
    engine::Ref<engine::SceneObject> _target;
};
