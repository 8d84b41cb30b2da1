/*
 * Makes materials readable from JSON files: the registered fields are what a file can set, and the
 * reader passes each file's content on to a fresh object.
 */
#include "engine/draw/Material.h"

#include "engine/object/Register.h"
#include "engine/object/Resources.h"
#include "engine/object/reading/JsonFile.h"

namespace engine {

REGISTER(Material, Object) {
    field("grey", &Material::grey);
    field("weight", &Material::weight);
    field("outlineWidth", &Material::outlineWidth);
    field("outline", &Material::outline);
    field("shadowOffset", &Material::shadowOffset);
    field("shadowSoftness", &Material::shadowSoftness);
    field("shadow", &Material::shadow);
}

// The second argument goes unused; it is there because the registration below expects a reader of
// this shape.
static Ref<Object> readMaterial(const std::string &fileName, const std::string &) {
    auto *material = new Material;
    JsonFile::read(fileName).setFieldsOf(*material);
    return material;
}

// They lie beside the fonts, since most of them are looks of texts.
static const Resources::Registration kind(ClassInfo::of<Material>(), {"fonts", {".json"}, readMaterial});

} // namespace engine
