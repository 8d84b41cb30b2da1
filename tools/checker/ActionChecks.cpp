#include "core/actions/CallComponentMethod.h"
#include "core/actions/CallStaticMethod.h"
#include "engine/object/Register.h"
#include "tools/checker/Checks.h"

using namespace engine;

void checkActionCall(const AuthoredComponent &authored) {
    Component &step = authored.component();
    const bool isStatic = castComponent<CallStaticMethod>(step);
    if (!isStatic && !castComponent<CallComponentMethod>(step))
        return;
    const Value choice = fieldOf(step, "_choices").list()[std::size_t(fieldOf(step, "_choiceIndex").integer())];
    const ValueList given = fieldOf(step, "args").list();
    if (isStatic && choice.isNone() && given.empty())
        return; // such a step does nothing

    const Ref<Component> target = fieldOf(step, "_component").object().as<Component>();
    const ClassInfo *kind = target ? &target->classInfo() : ClassInfo::find(fieldOf(step, "_className").text());
    if (!kind)
        return authored.complain("_className", isStatic ? "there is no such class" : "the step has no _component");
    const Method *method = kind->method(choice.text());
    const std::vector<Value> arguments(given.begin(), given.end());
    if (!method || (isStatic && !method->isStatic))
        authored.complain("_choices",
                          kind->name() + " has no method \"" + convert::toText(choice) + "\" for this step");
    else if (!method->accepts(arguments, sceneContext()))
        authored.complain("args", method->description + " doesn't take " + convert::toText(given));
}
