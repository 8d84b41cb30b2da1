/*
 * Turns an authored choice and its arguments into a call of a registered method, and logs what
 * stands in the way.
 */
#include "core/actions/ActionItem.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(ActionItem, Component) {
    field("args", &ActionItem::args);
    field("_choices", &ActionItem::_choices);
    field("_choiceIndex", &ActionItem::_choiceIndex);
}

bool ActionItem::call(const ClassInfo &kind, Registered *object) const {
    // An index outside _choices gives an empty name instead of reading past the list.
    const std::string name = isChosen() ? _choices[std::size_t(_choiceIndex)] : std::string();
    const Method *method = kind.method(name);
    if (!method) {
        complain(kind.name() + " has no method \"" + name + "\"");
        return false;
    }
    // An argument that can't be converted throws; caught here, it ends in a log line and false,
    // and doesn't pass up through the sequence that runs this item.
    try {
        method->call(object, args);
    } catch (const convert::Failure &failure) {
        complain(kind.name() + "." + name + ": " + failure.what());
        return false;
    }
    return true;
}

void ActionItem::complain(std::string_view reason) const {
    log::error(std::string(object().name()) + " can't run its " + classInfo().name() + ": " + std::string(reason));
}
