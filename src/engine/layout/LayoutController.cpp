/*
 * Turns a controller's changed settings or state into a notice to its object.
 */
#include "engine/layout/LayoutController.h"

#include "engine/object/Register.h"

namespace engine {

REGISTER(LayoutController, Component) {}

void LayoutController::changed() {
    object().layoutChanged();
}

} // namespace engine
