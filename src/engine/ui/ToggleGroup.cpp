#include "engine/ui/ToggleGroup.h"

#include "engine/object/Register.h"

namespace engine {

REGISTER(ToggleGroup, Component) {
    field("allowsNone", &ToggleGroup::_allowsNone);
}

} // namespace engine
