/*
 * Registers the row group; all of its layout is done by LineGroup.
 */
#include "engine/layout/HorizontalGroup.h"

#include "engine/object/Register.h"

namespace engine {

REGISTER(HorizontalGroup, LineGroup) {}

} // namespace engine
