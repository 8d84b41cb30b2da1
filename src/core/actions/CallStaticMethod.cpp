/*
 * Finds a class by its name and calls one of its static methods, without an object.
 */
#include "core/actions/CallStaticMethod.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(CallStaticMethod, ActionItem) {
    field("_className", &CallStaticMethod::_className);
}

void CallStaticMethod::run(std::function<void()> callback) {
    // Both must be missing: arguments without a choice still reach call().
    if (args.empty() && !isChosen())
        return callback(); // nobody has said yet what it shall do
    const ClassInfo *kind = ClassInfo::find(_className);
    if (!kind)
        complain("there is no class \"" + _className + "\"");
    else if (call(*kind, nullptr))
        callback();
}
