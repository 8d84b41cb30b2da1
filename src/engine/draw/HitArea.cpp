/*
 * Registers the reach beside the fields of `Graphic`.
 */
#include "engine/draw/HitArea.h"

#include "engine/object/Register.h"

namespace engine {

REGISTER(HitArea, Graphic) {
    field("reach", &HitArea::_reach);
}

} // namespace engine
