#include "engine/ui/Button.h"

#include "engine/object/Register.h"

namespace engine {

REGISTER(Button, Control) {
    field("click", &Button::click);
    method("submit", &Button::submit);
}

void Button::pointerClick(PointerEvent &) {
    if (isReallyInteractable())
        click.raise();
}

void Button::submit() {
    if (isActive() && isReallyInteractable())
        click.raise();
}

} // namespace engine
