#pragma once

#include "engine/object/Template.h"

#include <memory>

// An object in the scene, made from a template's text.
inline engine::Ref<engine::SceneObject> makeAuthored(const std::string &xml,
                                                     const engine::Ref<engine::SceneObject> &parent = nullptr) {
    return std::unique_ptr<engine::Template>(engine::Template::parse(xml, "test.xml").get())->make(parent);
}
