/*
 * Makes the shared component on a scene object of its own when the reference is empty, and
 * otherwise returns it.
 */
#include "core/time/WaitRunner.h"

#include "engine/base/Static.h"
#include "engine/object/Register.h"
#include "engine/object/SceneObject.h"

using namespace engine;

REGISTER(WaitRunner, Component) {}

static Static<Ref<WaitRunner>> shared;

Ref<WaitRunner> WaitRunner::Make() {
    if (!*shared)
        *shared = SceneObject::make("WaitRunner")->add<WaitRunner>();
    return *shared;
}
