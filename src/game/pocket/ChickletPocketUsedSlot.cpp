/*
 * Switches a stud between an empty and a used state; only a real change of state counts, and
 * entering the used state is what plays the burst.
 */
#include "game/pocket/ChickletPocketUsedSlot.h"

#include "engine/draw/Image.h"
#include "engine/motion/Tween.h"
#include "engine/object/Register.h"

using namespace engine;

struct ChickletPocketUsedSlot::StateUsed : ParentState<ChickletPocketUsedSlot> {
    void enter(const ValueMap &) override { _m->burst(); }
};

REGISTER(ChickletPocketUsedSlot, MonoChicklet) {
    field("_effect", &ChickletPocketUsedSlot::_effect).required();
    state<StateEmpty>("StateEmpty");
    state<StateUsed>("StateUsed");
}

void ChickletPocketUsedSlot::started() {
    toState<StateEmpty>();
}

void ChickletPocketUsedSlot::setToggleActive(bool active) {
    if (active && isIn<StateEmpty>())
        toState<StateUsed>();
    else if (!active && isIn<StateUsed>())
        toState<StateEmpty>();
}

void ChickletPocketUsedSlot::burst() {
    // An earlier burst leaves the image transparent and enlarged to 3.5, so both values are put
    // back before the new tweens start.
    _effect->setColour({1, 1, 1, 1});
    _effect->object().transform().setLocalScale({0.83f, 0.83f, 0});
    scale(_effect, 3.5f, 0.6f);
    fade(_effect, 0, 0.5f).delay(0.1f);
}
