/*
 * Keeps one button on by listening to the buttons below and setting them all again, silently,
 * whenever one of them reports a change.
 */
#include "ui/controls/ToggleStateGroup.h"

#include "engine/object/Register.h"
#include "ui/controls/ToggleStateButton.h"

REGISTER(ToggleStateGroup, engine::Component) {
    field("_defaultToggle", &ToggleStateGroup::_defaultToggle);
}

void ToggleStateGroup::started() {
    if (!_wasSet)
        setToggle(_defaultToggle);
    // The buttons are looked up once here, so one that is added later isn't listened to, though
    // `setToggle` does switch it.
    for (const Toggle &button : buttons())
        listen(button->onToggleStateChanged, [this](bool, const Toggle &changed) {
            // The tap has just turned the chosen button off, so it is turned on again. Doing so
            // silently keeps this listener from being called once more.
            if (changed == _current)
                changed->toggleStateSilent(true);
            else
                setToggle(changed);
        });
}

// Null counts as a choice too: given before the start, it keeps `_defaultToggle` from being
// chosen. It raises no event.
void ToggleStateGroup::setToggle(Toggle button) {
    _wasSet = true;
    _current = button;
    for (const Toggle &each : buttons())
        each->toggleStateSilent(each == button);
    if (button)
        onToggleChanged.raise(button);
}

void ToggleStateGroup::setToggle(std::string_view name) {
    // A name that matches no child turns all buttons off, as null does.
    const auto child = object().child(name);
    setToggle(child ? child->component<ToggleStateButton>() : nullptr);
}

std::vector<ToggleStateGroup::Toggle> ToggleStateGroup::buttons() const {
    return object().componentsBelow<ToggleStateButton>(true);
}
