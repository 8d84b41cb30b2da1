#include "engine/ui/HorizontalGroup.h"

#include "engine/object/Register.h"

namespace engine {

REGISTER(HorizontalGroup, LineGroup) {}

} // namespace engine
