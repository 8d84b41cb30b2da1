/*
 * Sends a command by constructing it through the class register, with a callback as its one
 * argument. A name that isn't registered as a ServerCommand only brings a complaint. The method to
 * call is looked up by name when the answer arrives, and without a target or such a method nothing
 * happens.
 */
#include "server/commands/InstantiateServerCommand.h"

#include "engine/object/Register.h"
#include "server/commands/ServerCommand.h"

using namespace engine;

REGISTER(InstantiateServerCommand, ActionItem) {
    field("_className", &InstantiateServerCommand::_className);
    field("_callbackComponent", &InstantiateServerCommand::_callbackComponent);
    field("_callbackMethod", &InstantiateServerCommand::_callbackMethod);
}

void InstantiateServerCommand::run(std::function<void()>) {
    const ClassInfo *command = ClassInfo::find(_className);
    if (!command || !command->is(ClassInfo::of<ServerCommand>())) {
        complain("there is no command \"" + _className + "\"");
        return;
    }
    const Value answered([target = _callbackComponent, name = _callbackMethod](const Value &) {
        const Method *method = target ? target->classInfo().method(name) : nullptr;
        if (method)
            method->call(target.get(), {});
    });
    // None stands for no callback, which the field type of callbacks accepts.
    if (!command->make(0, {{_callbackMethod.empty() ? Value() : answered}}))
        complain("the command \"" + _className + "\" needs more than a callback");
}
