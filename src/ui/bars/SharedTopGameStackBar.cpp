#include "ui/bars/SharedTopGameStackBar.h"

#include "core/creation/Creation.h"
#include "engine/motion/Motion.h"
#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "ui/modals/ModalStack.h"

using namespace engine;

struct SharedTopGameStackBar::StateIdle : ParentState<SharedTopGameStackBar> {
    void enter(const ValueMap &) override { _m->slide(false); }
};

struct SharedTopGameStackBar::StateStack : ParentState<SharedTopGameStackBar> {
    void enter(const ValueMap &) override { _m->slide(true); }
};

REGISTER(SharedTopGameStackBar, MonoStateMachine) {
    field("_bar", &SharedTopGameStackBar::_bar);
    field("_label", &SharedTopGameStackBar::_label);
    method("tapBack", &SharedTopGameStackBar::tapBack);
    state<StateIdle>("StateIdle");
    state<StateStack>("StateStack");
}

Ref<SharedTopGameStackBar> SharedTopGameStackBar::Make() {
    return Helpers::create<SharedTopGameStackBar>("shared/sharedTopGameStackBar")->make();
}

void SharedTopGameStackBar::started() {
    toState<StateIdle>();
    if (const auto stack = ModalStack::Current()) {
        onStackSizeChanged(stack->stackSize());
        listen(stack->onStackSizeChanged, [this](int size) { onStackSizeChanged(size); });
    }
}

void SharedTopGameStackBar::onStackSizeChanged(int size) {
    _label->setActive(size <= 1); // from further pages "back" leads only to the one before
    if (size == 0 && isIn<StateStack>())
        toState<StateIdle>();
    else if (size > 0 && isIn<StateIdle>())
        toState<StateStack>();
}

// Hidden at the end, or it would be seen in a margin above the safe area.
void SharedTopGameStackBar::slide(bool shown) {
    motion::kill(_bar);
    if (shown)
        _bar->setActive(true);
    moveAnchoredY(_bar, shown ? 0 : 138, 0.3f).onComplete(this, [this, shown] { _bar->setActive(shown); });
}
