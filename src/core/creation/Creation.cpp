/*
 * Makes sprites and scene objects through creators and keeps the book on private copies of assets.
 * ownCopy() enters each copy it makes in copies, Release() deletes only what stands there, and the
 * rest is deleted when copies itself goes. The two CreateSceneObject() functions differ in how
 * they answer: one through a callback, the other by returning what that callback has delivered by
 * then.
 */
#include "core/creation/Creation.h"

#include "engine/base/Static.h"
#include "engine/object/FieldType.h"
#include "engine/object/Template.h"
#include "engine/object/TextAsset.h"

#include <algorithm>

using namespace engine;

namespace {

void deleteCopy(const Ref<Object> &copy) {
    delete static_cast<Registered *>(copy.get());
}

// Those that nobody has released go at the end.
struct Copies {
    ~Copies() { std::ranges::for_each(all, deleteCopy); }
    std::vector<Ref<Object>> all;
};
Static<Copies> copies;

// Null for an asset that can't be changed.
Ref<Object> copyOf(const Ref<Object> &asset) {
    if (const auto sprite = asset.as<Sprite>()) {
        // The copy shares the texture; only the sprite's own values are duplicated.
        const Ref<Sprite> copy = Sprite::make(sprite->texture, sprite->name, sprite->pivot);
        copy->window = sprite->window;
        copy->size = sprite->size;
        copy->border = sprite->border;
        return copy;
    }
    if (const auto texture = asset.as<Texture>())
        return Texture::make(texture->read());
    if (const auto text = asset.as<TextAsset>()) {
        auto *const copy = new TextAsset;
        copy->text = text->text;
        return copy;
    }
    const ClassInfo &kind = ClassInfo::of(*asset);
    // A class without registered fields has nothing to copy, so it counts as unchangeable.
    Registered *const copy = kind.fields().empty() ? nullptr : kind.make();
    if (!copy)
        return nullptr;
    kind.copyFields(*asset, *copy, Copying());
    copy->fieldsWritten();
    return static_cast<Object *>(copy);
}

} // namespace

Ref<Object> Helpers::ownCopy(const Ref<Object> &creation) {
    // A scene object, or an asset that copyOf() can't copy, is handed back itself and isn't
    // entered in copies.
    const Ref<Object> copy = creation.as<SceneObject>() ? nullptr : copyOf(creation);
    return copy ? copies->all.emplace_back(copy) : creation;
}

void Helpers::Release(Ref<Object> asset) {
    // Anything that isn't an own copy, such as a shared asset, is left alone.
    if (asset && std::erase(copies->all, asset) > 0)
        deleteCopy(asset);
}

Ref<Sprite> Helpers::SharedSprite(const Value &source) {
    const auto creator = std::make_shared<CreatorSprite>();
    creator->create<Sprite>(source, nullptr);
    return creator->creation().as<Sprite>();
}

void Helpers::CreateSceneObject(const Value &source, std::function<void(const Ref<SceneObject> &)> onCreate,
                                const Ref<SceneObject> &parent, const Place &position) {
    // A source that is already an object stays where it is; the position is ignored.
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
    // Shared, because the callback may run after this function has returned; the caller then gets
    // none.
    const auto made = std::make_shared<Ref<SceneObject>>();
    CreateSceneObject(
        source, [made](const Ref<SceneObject> &object) { *made = object; }, parent, position);
    return *made;
}

Ref<SceneObject> Helpers::resourceLoad(std::string_view name) {
    const Ref<Template> authored = Template::load(name);
    // The template's prototype itself, not a new object made from it.
    return authored ? authored->prototype() : nullptr;
}
