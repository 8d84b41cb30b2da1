#include "core/creation/Creation.h"

#include "engine/object/Template.h"

using namespace engine;

void Helpers::CreateSceneObject(const Value &source, std::function<void(const Ref<SceneObject> &)> onCreate,
                                const Ref<SceneObject> &parent, const Place &position) {
    const Place place = source.object() ? Place() : position;
    const auto created = [onCreate = std::move(onCreate), place](const Ref<Object> &creation) {
        const Ref<SceneObject> object = creation.as<SceneObject>();
        if (place)
            object->transform().setWorldPosition(*place);
        onCreate(object);
    };
    std::make_shared<CreatorSceneObject>(parent)->create<SceneObject>(source, created);
}

Ref<SceneObject> Helpers::CreateSceneObject(const Value &source, const Place &position,
                                            const Ref<SceneObject> &parent) {
    const auto made = std::make_shared<Ref<SceneObject>>();
    CreateSceneObject(
        source, [made](const Ref<SceneObject> &object) { *made = object; }, parent, position);
    return *made;
}

Ref<SceneObject> Helpers::resourceLoad(std::string_view name) {
    const Ref<Template> authored = Template::load(name);
    return authored ? authored->prototype() : nullptr;
}
