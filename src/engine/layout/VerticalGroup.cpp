/*
 * Registers the column layout under LineGroup; it adds no fields of its own.
 */
#include "engine/layout/VerticalGroup.h"

#include "engine/object/Register.h"

namespace engine {

REGISTER(VerticalGroup, LineGroup) {}

} // namespace engine
