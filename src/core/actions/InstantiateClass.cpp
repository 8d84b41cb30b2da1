/*
 * Makes an object of a class named by a text, and goes on if that worked.
 */
#include "core/actions/InstantiateClass.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(InstantiateClass, ActionItem) {
    field("_className", &InstantiateClass::_className);
}

void InstantiateClass::run(std::function<void()> callback) {
    if (args.empty() && !isChosen())
        return callback(); // nobody has said yet what it shall do
    const ClassInfo *kind = ClassInfo::find(_className);
    try {
        // The constructor is picked by the index itself, not by the text in _choices as in call().
        // What make() returns is tested here and not kept.
        if (kind && kind->make(std::size_t(_choiceIndex), args))
            callback();
        else
            complain("\"" + _className + "\" has no such constructor");
    } catch (const convert::Failure &failure) {
        complain(_className + ": " + failure.what());
    }
}
