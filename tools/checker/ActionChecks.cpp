/*
 * Checks the steps of actions while templates are read: whether the fields, methods, classes and
 * commands they name exist, and whether values and arguments fit. checkActionStep sorts the steps
 * by class and hands each to the check for its kind. Findings go to complain with the field at
 * fault, and checking goes on with the next component. Fields are read by name through fieldOf, so
 * a step's class needn't offer access to them.
 */
#include "core/actions/CallComponentMethod.h"
#include "core/actions/CallStaticMethod.h"
#include "core/actions/InstantiateClass.h"
#include "core/actions/SetComponentValue.h"
#include "engine/object/Register.h"
#include "engine/object/SceneObject.h"
#include "server/commands/InstantiateServerCommand.h"
#include "server/commands/ServerCommand.h"
#include "tools/checker/Checks.h"

using namespace engine;

namespace {

// Whether a new component of that class takes the value.
bool takes(const ClassInfo &kind, const Field &field, const Value &value) {
    // The value is set on a component made for this test, so that the authored target keeps its
    // own. The object that holds it is destroyed again before the answer is given.
    const Ref<SceneObject> holder = SceneObject::makePrototype("value");
    const bool fits = field.set(*holder->add(kind), value, sceneContext());
    holder->destroy();
    return fits;
}

void checkValue(const AuthoredComponent &authored) {
    const Component &step = authored.component();
    const Ref<Component> target = fieldOf(step, "component").object().as<Component>();
    if (!target)
        return; // the reader has named it
    const std::string name(fieldOf(step, "propertyName").text());
    // The field is looked up in the class of the target, not of the step. The value is tried only
    // when there is such a field.
    const Field *field = target->classInfo().field(name);
    if (!field)
        authored.complain("propertyName", target->classInfo().name() + " has no field \"" + name + "\"");
    else if (const Value value = fieldOf(step, "_value"); !takes(target->classInfo(), *field, value))
        authored.complain("_value", field->description + " can't be \"" + convert::toText(value) + "\"");
}

// The class and the method are judged apart, so one step can get both complaints. Without a
// callback component there is nothing to look the method up in, and its name is passed over.
void checkCommand(const AuthoredComponent &authored) {
    const std::string name(fieldOf(authored.component(), "_className").text());
    const std::string method(fieldOf(authored.component(), "_callbackMethod").text());
    const ClassInfo *command = ClassInfo::find(name);
    const Ref<Component> target = fieldOf(authored.component(), "_callbackComponent").object().as<Component>();
    // Being a known class isn't enough: it has to be a ServerCommand.
    if (!command || !command->is(ClassInfo::of<ServerCommand>()))
        authored.complain("_className", "there is no command \"" + name + "\"");
    if (target && !target->classInfo().method(method))
        authored.complain("_callbackMethod", target->classInfo().name() + " has no method \"" + method + "\"");
}

// The chosen text is the name of a method of kind. A static step needs a static method, while a
// step on a component may name either sort. The arguments are compared only once a usable method
// is found, so a wrong name gives one complaint and not two.
void checkCall(const AuthoredComponent &authored, const ClassInfo &kind, const Value &choice, bool isStatic) {
    const ValueList given = fieldOf(authored.component(), "args").list();
    const Method *method = kind.method(choice.text());
    const std::vector<Value> arguments(given.begin(), given.end());
    if (!method || (isStatic && !method->isStatic))
        authored.complain("_choices", kind.name() + " has no method \"" + convert::toText(choice) + "\" for this step");
    else if (!method->accepts(arguments, sceneContext()))
        authored.complain("args", method->description + " doesn't take " + convert::toText(given));
}

} // namespace

void checkActionStep(const AuthoredComponent &authored) {
    Component &step = authored.component();
    // Every component of a template comes through here, and those that aren't steps leave at once.
    if (!castComponent<ActionItem>(step))
        return;
    const bool isStatic = castComponent<CallStaticMethod>(step), isMaking = castComponent<InstantiateClass>(step);
    // Steps that call nothing by name end in this block. Arguments on them would have no effect,
    // so they are reported, and then the two kinds with names of their own get their check.
    if (!isStatic && !isMaking && !castComponent<CallComponentMethod>(step)) {
        if (!fieldOf(step, "args").list().empty())
            authored.complain("args", step.classInfo().name() + " takes no args");
        if (castComponent<SetComponentValue>(step))
            checkValue(authored);
        else if (castComponent<InstantiateServerCommand>(step))
            checkCommand(authored);
        return;
    }
    // _choices lists the candidates and _choiceIndex picks one: with 1, the second is checked and
    // the others are ignored.
    const Value choice = fieldOf(step, "_choices")[std::size_t(fieldOf(step, "_choiceIndex").integer())];
    if ((isStatic || isMaking) && choice.isNone() && fieldOf(step, "args").list().empty())
        return; // such a step does nothing

    const Ref<Component> target = fieldOf(step, "_component").object().as<Component>();
    // A component that is set decides the class, and _className counts only without one. The
    // complaint below differs because a step on a component is expected to have that component.
    const ClassInfo *kind = target ? &target->classInfo() : ClassInfo::find(fieldOf(step, "_className").text());
    if (!kind)
        authored.complain("_className", isStatic || isMaking ? "there is no such class" : "the step has no _component");
    else if (!isMaking)
        checkCall(authored, *kind, choice, isStatic);
}
