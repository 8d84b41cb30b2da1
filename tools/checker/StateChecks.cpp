/*
 * Complains of objects in a state machine's `_stateObjects` whose names are no states of its
 * class, and leaves components that are no such machine alone.
 */
#include "core/states/MonoAnimStateMachine.h"
#include "engine/value/ValueList.h"
#include "tools/checker/Checks.h"

using namespace engine;

void checkStateObjects(const AuthoredComponent &authored) {
    const std::string field = "_stateObjects";
    const ClassInfo &machine = authored.component().classInfo();
    // The sources choose the states of a plain machine.
    if (!castComponent<MonoStateMachine>(authored.component()) || &machine == &ClassInfo::of<MonoStateMachine>() ||
        &machine == &ClassInfo::of<MonoAnimStateMachine>())
        return;
    // An entry that yields no scene object is passed over in silence; only names are compared.
    for (const Value &value : fieldOf(authored.component(), field).list())
        if (const Ref<SceneObject> object = value.object().as<SceneObject>(); object && !machine.state(object->name()))
            authored.complain(field, machine.name() + " has no state " + std::string(object->name()));
}
