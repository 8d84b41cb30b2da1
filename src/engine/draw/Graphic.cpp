/*
 * Keeps a mesh for each graphic and has the derived class fill it again when it is asked for and
 * out of date.
 */
#include "engine/draw/Graphic.h"

#include "engine/object/Register.h"
#include "engine/object/SceneObject.h"

namespace engine {

REGISTER(Graphic, Component) {
    field("colour", &Graphic::_colour);
    field("material", &Graphic::_material);
    field("opaque", &Graphic::_opaque);
    field("takesTaps", &Graphic::_takesTaps);
    method("setAlpha", &Graphic::setAlpha);
}

void Graphic::setMaterial(const Ref<Material> &material) {
    _material = material;
    rebuild();
}

const Mesh &Graphic::mesh() {
    const Rect area = object().transform().rect();
    // Comparing the rectangle catches a new size that nobody reported through `rebuild`.
    if (_stale || area != _filled) {
        // Cleared before `fill`, so that a `rebuild` during it counts for the next time.
        _stale = false;
        _filled = area;
        _mesh.clear();
        fill(_mesh, area);
        _mesh.measure();
    }
    return _mesh;
}

} // namespace engine
