#pragma once

#include "core/creation/CreatorSceneObject.h"
#include "core/creation/CreatorSprite.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Resources.h"

#include <glm/vec3.hpp>

// Screen objects and assets from their sources; see Creator.h for what a source is. Whatever came with the program is
// there at once.
namespace Helpers {

using Place = std::optional<glm::vec3>; // on the screen; a copy of a screen object keeps its own

// None when there is no such template, which is logged, or when its bundle is still to be loaded: the object then
// appears later. Under a parent it lies as its template says, in the parent's units.
engine::Ref<engine::SceneObject> CreateSceneObject(const engine::Value &source, const Place &position = {},
                                                   const engine::Ref<engine::SceneObject> &parent = nullptr);
// Calls back at once or once the bundle has come; never when there is no such template.
void CreateSceneObject(const engine::Value &source,
                       std::function<void(const engine::Ref<engine::SceneObject> &)> onCreate,
                       const engine::Ref<engine::SceneObject> &parent = nullptr, const Place &position = {});

inline engine::Ref<engine::SceneObject> create(const engine::Value &source, const Place &position = {},
                                               const engine::Ref<engine::SceneObject> &parent = nullptr) {
    return CreateSceneObject(source, position, parent);
}

// The class that makes a T from its source.
template <class T> using CreatorOf =
    std::conditional_t<std::is_same_v<T, engine::Sprite>, CreatorSprite,
                       std::conditional_t<std::is_same_v<T, engine::SceneObject>, CreatorSceneObject, Creator>>;

// What `Create` hands out for a thing that a Creator has found or made.
engine::Ref<engine::Object> ownCopy(const engine::Ref<engine::Object> &creation);

// An asset, a screen object, or the component of that class on a new screen object; none when it isn't that.
// An asset that can be changed (a sprite, texture, material or text) is the maker's own copy, which stays until
// `Release` or the end of the process. A sprite's copy draws from the same texture. Sounds, fonts, clips and animation
// states have nothing to change and are shared: never destroy them. Only to show a picture, take `SharedSprite`.
template <class T> void Create(const engine::Value &source, std::function<void(const engine::Ref<T> &)> onCreated) {
    if constexpr (std::is_base_of_v<engine::Component, T>)
        CreateSceneObject(source, [onCreated = std::move(onCreated)](const engine::Ref<engine::SceneObject> &object) {
            onCreated(object->template component<T>());
        });
    else
        std::make_shared<CreatorOf<T>>()->template create<T>(
            source,
            [onCreated = std::move(onCreated)](const auto &asset) { onCreated(ownCopy(asset).template as<T>()); });
}
template <class T> engine::Ref<T> Create(const engine::Value &source) {
    // Shared: the callback may come after this has returned null.
    const auto made = std::make_shared<engine::Ref<T>>();
    Create<T>(source, [made](const engine::Ref<T> &creation) { *made = creation; });
    return *made;
}
template <class T> engine::Ref<T> create(const engine::Value &source) {
    return Create<T>(source);
}

// Frees an asset that `Create` gave. A shared one stays.
void Release(engine::Ref<engine::Object> asset);

// The picture itself, shared by all who show it and not to be changed. None when it isn't there at once.
engine::Ref<engine::Sprite> SharedSprite(const engine::Value &source);

// The tree from which a template's copies are made. It never wakes.
engine::Ref<engine::SceneObject> resourceLoad(std::string_view name);
// The asset itself, shared by all who ask.
template <class T> engine::Ref<T> ResourceLoad(std::string_view name) {
    if constexpr (std::is_same_v<T, engine::SceneObject>)
        return resourceLoad(name);
    else
        return engine::Resources::load<T>(name);
}
// All assets of that kind at and below a folder.
template <class T> std::vector<engine::Ref<T>> ResourceLoadAll(std::string_view folder) {
    std::vector<engine::Ref<T>> assets;
    for (const auto &asset : engine::Resources::loadAll(engine::ClassInfo::of<T>(), folder))
        assets.push_back(asset.template as<T>());
    return assets;
}

} // namespace Helpers
