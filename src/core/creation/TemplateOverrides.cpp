/*
 * Keeps changed copies of templates, from which `Creator` then copies instead of the authored
 * ones. `SetTemplateOverrides` drops the old set, makes each named template below a hidden holder
 * and writes the described fields into its components. `TemplateOverride` looks a copy up by its
 * path, whatever the case of its letters.
 */
#include "core/creation/TemplateOverrides.h"

#include "engine/base/Static.h"
#include "engine/object/FieldType.h"
#include "engine/object/Register.h"
#include "engine/object/Template.h"
#include "engine/value/Unicode.h"

#include <algorithm>
#include <map>

using namespace engine;

namespace {

// The newest version of such descriptions that this build understands.
constexpr float newestVersion = 1;

struct Overrides {
    Ref<SceneObject> holder;                                      // hidden, so that what lies in it never wakes
    std::map<std::string, Ref<SceneObject>, std::less<>> objects; // by lower-case path
};
Static<Overrides> overrides;

// Only the first component of each class is changed; a class name that isn't known is passed over.
void change(SceneObject &object, const ValueMap &components) {
    for (const auto &[name, fields] : components) {
        const ClassInfo *const kind = ClassInfo::find(name);
        for (std::size_t i = 0; kind && i < object.componentCount(); ++i)
            if (const Ref<Component> component = object.componentAt(i); component->classInfo().is(*kind)) {
                readFields(*component, fields.map(), sceneContext());
                break;
            }
    }
}

} // namespace

void Helpers::SetTemplateOverrides(const Value &description) {
    if (overrides->holder)
        overrides->holder->destroy();
    *overrides = {};
    // The old overrides are gone by now, so a description of version 2 leaves the templates as
    // they were authored.
    if (!description.isMap() || convert::toFloat(description["_version"]) > newestVersion)
        return;
    overrides->holder = SceneObject::make("templateOverrides");
    // Must come before the first `make`, or the components of the copies would wake.
    overrides->holder->setActive(false);
    for (const auto &[path, children] : description.map()) {
        const Ref<Template> authored = Template::load(path);
        if (!authored)
            continue;
        const Ref<SceneObject> object = authored->make(overrides->holder);
        for (const auto &[childPath, components] : children.map())
            if (const Ref<SceneObject> child = childPath.empty() ? object : object->child(childPath))
                change(*child, components.map());
        // "modal/modalShop" is kept as "modal/modalshop", and the lookup lowers its path in the
        // same way.
        overrides->objects[unicode::lowerAscii(path)] = object;
    }
}

Ref<SceneObject> Helpers::TemplateOverride(std::string_view path) {
    // Asked first because the holder goes with its scene while the map's entries remain.
    if (!overrides->holder)
        return nullptr;
    const auto found = overrides->objects.find(unicode::lowerAscii(path));
    return found == overrides->objects.end() ? nullptr : found->second;
}
