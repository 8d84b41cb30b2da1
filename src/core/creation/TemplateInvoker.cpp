#include "core/creation/TemplateInvoker.h"

#include "core/creation/Creation.h"
#include "engine/object/Register.h"

using namespace engine;

REGISTER(TemplateInvoker, Component) {
    field("_template", &TemplateInvoker::_template);
}

void TemplateInvoker::created() {
    // The welcome screen's look changes with the seasons, whatever the context was authored with.
    if (object().name() == "contextWelcome(Clone)")
        _target = Helpers::CreateSceneObject("shared/SharedWelcome");
    else if (_template)
        _target = _template->make();
}

void TemplateInvoker::destroyed() {
    if (_target)
        _target->destroy();
}
