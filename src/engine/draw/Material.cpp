#include "engine/draw/Material.h"

#include "engine/base/Log.h"
#include "engine/object/Register.h"
#include "engine/object/Resources.h"
#include "engine/value/Json.h"

#include <fstream>
#include <sstream>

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

// They lie beside the fonts, since most of them are styles of texts.
static const Resources::Registration
    kind(ClassInfo::of<Material>(), {"fonts", {".json"}, [](const std::string &file, const std::string &) {
                                         std::ostringstream text;
                                         text << std::ifstream(file).rdbuf();
                                         auto *material = new Material;
                                         if (!readFields(*material, json::decode(text.str()).map(), sceneContext()))
                                             log::error("a field of this material is unknown or wrong: " + file);
                                         return Ref<Object>(material);
                                     }});

} // namespace engine
