/*
 * Registers the opacity and both tap switches as plain fields, written without a setter.
 */
#include "engine/draw/CanvasGroup.h"

#include "engine/object/Register.h"

namespace engine {

REGISTER(CanvasGroup, Component) {
    field("alpha", &CanvasGroup::_alpha);
    field("interactable", &CanvasGroup::_interactable);
    field("blocksTaps", &CanvasGroup::_blocksTaps);
}

} // namespace engine
