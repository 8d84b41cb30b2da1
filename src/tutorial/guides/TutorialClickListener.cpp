/*
 * Hands a pointer click on its object to the callback, or drops it when none is set.
 */
#include "tutorial/guides/TutorialClickListener.h"

#include "engine/object/Register.h"

namespace Vostrand::Tutorial {

REGISTER(TutorialClickListener, engine::Component) {}

void TutorialClickListener::pointerClick(engine::PointerEvent &) {
    if (callback)
        callback();
}

} // namespace Vostrand::Tutorial
