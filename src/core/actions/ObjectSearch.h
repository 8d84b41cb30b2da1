#pragma once

#include "engine/object/SceneObject.h"

// Objects of the running scene, as tutorials name them. None when there is no such object.
namespace Helpers {

// A name, a path "top/child" from a top-level object, or one of these:
//
//     @lobby/2/icon     the child "icon" of the third child of "lobby"
//     ?/panel/row/icon  "row/icon" below the first active "panel" that has it, in a context or on a layer
engine::Ref<engine::SceneObject> findByPath(std::string_view path);

inline bool isPatialPath(std::string_view path) {
    return path.starts_with("?/");
}

// A name, or a list of names as JSON text, of which the first that exists counts.
engine::Ref<engine::SceneObject> FindByName(std::string_view name);

} // namespace Helpers
