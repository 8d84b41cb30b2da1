#pragma once

#include "engine/object/SceneObject.h"

// Templates that look or act differently for a player's test groups.
namespace Helpers {

// Takes the place of all overrides so far; none removes them. By template path, path of an object in the template
// (empty for the template's root), component class and field:
//
//     {"_version": 1, "modal/modalShop": {"title": {"Text": {"size": 60}}}}
//
// What doesn't exist is skipped. The overrides end with the scene in which they were set.
void SetTemplateOverrides(const engine::Value &overrides);

// From which copies are made instead of the template; none for a template as it was authored.
engine::Ref<engine::SceneObject> TemplateOverride(std::string_view path);

} // namespace Helpers
