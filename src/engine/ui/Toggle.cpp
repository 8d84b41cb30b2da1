#include "engine/ui/Toggle.h"

#include "engine/object/Register.h"
#include "engine/object/Scene.h"

namespace engine {

REGISTER(Toggle, Control) {
    field("on", &Toggle::_on);
    field("group", &Toggle::_group);
    field("mark", &Toggle::_mark);
    field("change", &Toggle::change);
    method("setOn", &Toggle::setOn);
    method("setOnSilently", &Toggle::setOnSilently);
}

void Toggle::created() {
    Control::created();
    put(_on);
}

void Toggle::fieldsWritten() {
    put(_on);
}

void Toggle::put(bool on) {
    _on = on;
    if (_mark)
        _mark->setActive(on);
}

// Hidden ones count too.
std::vector<Ref<Toggle>> Toggle::othersThatAreOn() const {
    std::vector<Ref<Toggle>> others;
    if (_group)
        for (const Ref<Toggle> &toggle : Scene::all<Toggle>(true))
            if (toggle.get() != this && toggle->_on && toggle->_group == _group)
                others.push_back(toggle);
    return others;
}

void Toggle::setOnSilently(bool on) {
    if (on)
        for (const Ref<Toggle> &other : othersThatAreOn())
            other->put(false);
    put(on);
}

void Toggle::setOn(bool on) {
    if (on == _on)
        return;
    const std::vector<Ref<Toggle>> others = on ? othersThatAreOn() : std::vector<Ref<Toggle>>();
    setOnSilently(on);
    change.raise(on);
    for (const Ref<Toggle> &other : others)
        if (other && !other->_on)
            other->change.raise(false);
}

void Toggle::pointerClick(PointerEvent &) {
    const bool mustStay = _on && _group && !_group->allowsNone();
    if (isReallyInteractable() && !mustStay)
        setOn(!_on);
}

} // namespace engine
