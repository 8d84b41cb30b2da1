#include "engine/draw/Material.h"

#include "engine/object/Register.h"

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

} // namespace engine
