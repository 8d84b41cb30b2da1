/*
 * Shows a progress target as past, present or future. process() picks the state from the data it
 * is given, and entering StatePast sets off the smoke.
 */
#include "postgame/experience/ChickletProgressTarget.h"

#include "engine/motion/clips/AnimationController.h"
#include "engine/object/Register.h"

using namespace engine;

REGISTER(ChickletProgressTarget, MonoChicklet) {
    field("_smokeEffect", &ChickletProgressTarget::_smokeEffect).required();
    state<StatePast>("StatePast");
    state<StatePresent>("StatePresent");
    state<StateFuture>("StateFuture");
}

void ChickletProgressTarget::StatePast::enter(const ValueMap &) {
    _m->_smokeEffect->setTrigger("smoke");
}

TieInDataSource ChickletProgressTarget::process(TieInDataSource data) {
    // Any text but the two below, an empty one included, counts as future. The data is returned
    // unchanged.
    const std::string when = data.getString("state");
    if (when == "past")
        toState<StatePast>();
    else if (when == "present")
        toState<StatePresent>();
    else
        toState<StateFuture>();
    return data;
}
