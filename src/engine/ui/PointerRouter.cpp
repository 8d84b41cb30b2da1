#include "engine/ui/PointerRouter.h"

#include "engine/object/Register.h"

namespace engine {

REGISTER(PointerRouter, Component) {
    field("down", &PointerRouter::down);
    field("up", &PointerRouter::up);
    field("click", &PointerRouter::click);
}

void PointerRouter::clear() {
    for (BoundEvent<> *event : {&down, &up, &click}) {
        event->clear();
        event->bindings.clear();
    }
}

} // namespace engine
