/*
 * Calls the chosen method on an authored component, and goes on at once if that worked.
 */
#include "core/actions/CallComponentMethod.h"

#include "core/reporting/Logging.h"
#include "engine/object/Register.h"

REGISTER(CallComponentMethod, ActionItem) {
    field("_component", &CallComponentMethod::_component);
}

void CallComponentMethod::run(std::function<void()> callback) {
    if (!_component) {
        complain("there is no component");
        return;
    }
    // call() has logged the reason by now; returning without the callback ends the sequence.
    if (!call(_component->classInfo(), _component.get()))
        return;
    Helpers::Log("CallComponentMethod doNext");
    callback();
}
