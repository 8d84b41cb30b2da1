#include "ui/binding/SharedItemSwapper.h"

#include "engine/draw/Image.h"
#include "engine/object/Register.h"
#include "engine/value/Unicode.h"

using namespace engine;

REGISTER(SharedItemSwapper, Component) {
    field("_afterCreation", &SharedItemSwapper::_afterCreation);
    field("_invokeOn", &SharedItemSwapper::_invokeOn);
    field("_sharedTemplate", &SharedItemSwapper::_sharedTemplate);
    field("_replacementStrategy", &SharedItemSwapper::_replacementStrategy);
    field("_destroyImageOnChild", &SharedItemSwapper::_destroyImageOnChild);
    field("_callMake", &SharedItemSwapper::_callMake);
    field("_parameters", &SharedItemSwapper::_parameters);
    method("run", &SharedItemSwapper::run);
}

void SharedItemSwapper::created() {
    if (_invokeOn == InvokationStrategy::Created)
        swap();
}

void SharedItemSwapper::started() {
    if (_invokeOn == InvokationStrategy::Started)
        swap();
}

Ref<SceneObject> SharedItemSwapper::run(std::vector<std::string> parameters) {
    _parameters = std::move(parameters);
    return swap();
}

Ref<SceneObject> SharedItemSwapper::swap() {
    SceneObject &placeholder = object();
    if (!_sharedTemplate) {
        log::error("The placeholder \"" + std::string(placeholder.name()) + "\" has no template");
        return nullptr;
    }
    const bool replaces = _replacementStrategy == ReplacementStrategy::Replace;
    _instance = _sharedTemplate->make(replaces ? placeholder.parent() : &placeholder);
    if (_callMake)
        guarded([this] { make(); });
    if (replaces) {
        if (_instance)
            _instance->setSiblingIndex(placeholder.siblingIndex());
        placeholder.destroy();
    } else {
        if (const auto image = placeholder.component<Image>(); image && _destroyImageOnChild)
            SceneObject::remove(image);
        SceneObject::remove(this);
    }
    _afterCreation.raise(_instance);
    return _instance;
}

void SharedItemSwapper::make() {
    const std::string_view name = _instance->name();
    const std::string className = unicode::lowerAscii(name.substr(0, name.rfind("(Clone)")));
    for (const Ref<Component> &component : _instance->components<Component>()) {
        const ClassInfo &kind = component->classInfo();
        const Method *make = unicode::lowerAscii(kind.name()) == className ? kind.method("make") : nullptr;
        if (!make)
            continue;
        if (make->parameters != _parameters.size())
            throw convert::Failure(kind.name() + "." + make->description + " was given " +
                                   std::to_string(_parameters.size()) + " parameters");
        make->call(component.get(), std::vector<Value>(_parameters.begin(), _parameters.end()));
        return;
    }
}
