#pragma once

#include "engine/draw/Image.h"
#include "engine/value/Value.h"

#include <functional>
#include <string>

// What game tables and the server's answers put into images: banners, items, faces, icons. A content is a sprite's
// source (see Creator.h), a web address, or a template that is placed in the image:
//
//     ["prefab", "events/bannerHarvest"]     {"prefab": "events/bannerHarvest"}
//
// The data for such a template follow as a map, at the third place of the list or beside "prefab" in the map.
namespace Helpers {

// Of several contents for one image the last counts, whenever they arrive. The callback runs once the content is there;
// an empty content or one that doesn't exist leaves the picture as it is, without a callback.
void SetContent(const engine::Ref<engine::Image> &image, const engine::Value &source, bool setNativeSize = false,
                std::function<void()> callback = nullptr);
void CreateImageSprite(const engine::Ref<engine::Image> &image, const engine::Value &source, bool setNativeSize = false,
                       std::function<void()> callback = nullptr);
void CreateImageTemplate(const engine::Ref<engine::Image> &image, const std::string &path,
                         std::function<void()> callback = nullptr, const engine::Value &parts = nullptr);

// Takes the place of the image's picture, behind the image's other children.
void SetUpContentTemplate(const engine::Ref<engine::Image> &image, const engine::Ref<engine::SceneObject> &placed,
                          const engine::Value &parts, const std::function<void()> &callback);
// Gives the image its picture back.
void destroyContentTemplate(const engine::Ref<engine::Image> &image);

// An object that hangs on all four corners of its parent fills it.
void checkStretchToFill(engine::Transform &transform);

// At once; no sprite when its bundle isn't there yet.
void spriteFromBundleAtlas(const engine::Ref<engine::Image> &image, const engine::Value &source);

// The first material "fonts/" + prefix + name, with the prefixes of the setting "material_prefixes".
engine::Ref<engine::Material> GetMaterial(std::string_view name);

} // namespace Helpers
