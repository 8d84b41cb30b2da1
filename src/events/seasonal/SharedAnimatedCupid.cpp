/*
 * Plays Cupid's clips one at a time. An idle starts itself again from its own end, while a
 * transition reports its end to the dialog, which decides what follows.
 */
#include "events/seasonal/SharedAnimatedCupid.h"

#include "core/creation/Creation.h"
#include "engine/object/Register.h"
#include "events/seasonal/ModalCupidEvent.h"

using namespace engine;

REGISTER(SharedAnimatedCupid, MonoAnimStateMachine) {
    state<StateDefault>("StateDefault");
}

Ref<SharedAnimatedCupid> SharedAnimatedCupid::Make(const Ref<ModalCupidEvent> &cupidEvent) {
    const auto cupid = Helpers::create<SharedAnimatedCupid>("shared/sharedAnimatedCupid");
    cupid->_cupidEvent = cupidEvent;
    return cupid;
}

void SharedAnimatedCupid::onCreation() {
    MonoAnimStateMachine::onCreation();
    toState<StateDefault>();
}

// Also moves a Cupid who already stands somewhere, as the dialog does for its finished page.
void SharedAnimatedCupid::standOn(const Object &anchor, float scale) {
    object().setParent(anchor, false);
    object().transform().setScale(scale);
}

void SharedAnimatedCupid::setIdleOfStage(int stage) {
    if (stage == 0)
        setCagedIdle();
    else if (stage == 1)
        setWrappedIdle();
    else if (stage == 2)
        setFreeIdle();
    else if (stage == 3)
        setHappyIdle();
}

void SharedAnimatedCupid::setIdle(const std::string &clip) {
    // A clip that is missing calls back at once, and must not be started again.
    if (std::exchange(_startingIdle, true))
        return;
    runStateAnim(clip, [this, clip] { setIdle(clip); });
    // Cleared once the start is over, so that the callback at the clip's real end passes the check
    // above and the idle repeats.
    _startingIdle = false;
}

void SharedAnimatedCupid::setTransition(const std::string &clip) {
    if (_cupidEvent)
        runStateAnim(clip, [this] { _cupidEvent->afterAnimation(); });
}
