/*
 * Finds scene objects by the notations that tutorials use. The start of the text decides how: "@"
 * walks down child by child, "?/" searches the active objects depth first, and other paths go
 * straight to the scene.
 */
#include "core/actions/ObjectSearch.h"

#include "engine/object/FieldType.h"
#include "engine/object/Scene.h"
#include "engine/value/Json.h"

using namespace engine;

namespace {

// For "lobby/2/icon", "lobby" is sought in the scene, "2" is a number and picks the child at index
// 2, and "icon" is sought by name. The first part is taken as a name even if it is a number.
Ref<SceneObject> findStepByStep(std::string_view path) {
    Ref<SceneObject> object;
    bool isFirst = true;
    for (const std::string_view part : splitFieldText(path, '/')) {
        const auto index = convert::parseInteger(part);
        if (std::exchange(isFirst, false))
            object = Scene::find(part);
        else
            object = index ? object->child(std::size_t(*index)) : object->child(part);
        if (!object)
            return nullptr;
    }
    return object;
}

Ref<SceneObject> findAmong(const std::vector<SceneObject *> &objects, Name first, std::string_view rest) {
    for (SceneObject *const child : objects) {
        // An inactive object is passed over with everything below it.
        if (!child->isActive())
            continue;
        // An object of the right name that lacks the rest doesn't end the search, which goes on
        // among its children and then its siblings.
        if (child->name() == first.text())
            if (const Ref<SceneObject> found = rest.empty() ? child : child->child(rest))
                return found;
        if (const Ref<SceneObject> found = findAmong(child->rawChildren(), first, rest))
            return found;
    }
    return nullptr;
}

} // namespace

Ref<SceneObject> Helpers::findByPath(std::string_view path) {
    if (path.starts_with('@'))
        return findStepByStep(path.substr(1));
    if (!isPatialPath(path))
        return Scene::find(path);
    path.remove_prefix(2);
    const std::size_t slash = std::min(path.find('/'), path.size());
    // "panel/row/icon" is cut at 5 into "panel" and "row/icon". For "panel" alone the slash counts
    // as 5, the size, and the second min keeps substr() from starting at 6, where it would throw.
    return findAmong(Scene::topLevel(), path.substr(0, slash), path.substr(std::min(slash + 1, path.size())));
}

Ref<SceneObject> Helpers::FindByName(std::string_view name) {
    // Text in brackets that doesn't decode to a list is still looked up as a plain name.
    const Value names = name.starts_with('[') && name.ends_with(']') ? json::decode(name) : Value();
    if (!names.isList())
        return Scene::find(name);
    for (const Value &each : names.list())
        if (const Ref<SceneObject> found = Scene::find(each.text()))
            return found;
    return nullptr;
}
