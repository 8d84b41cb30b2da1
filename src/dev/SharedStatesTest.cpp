/*
 * Runs an endless loop of three states, each of which tints the same star and enters the next one
 * when its tween completes. Entering red in make() starts the loop, and from then on the tweens
 * alone drive it.
 */
#include "dev/SharedStatesTest.h"

#include "core/creation/Creation.h"
#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "ui/canvas/CanvasManager.h"

using namespace engine;

struct SharedStatesTest::StateTinting : ParentState<SharedStatesTest> {
    // Next may be a type that is only declared so far, as StateBlue is inside StateRed. The colour
    // has to parse, because the result is dereferenced at once.
    template <class Next> void tintThen(std::string_view colour) {
        tint(_m->_star, *Colour::parse(colour), 2).onComplete(this, [this] { toState<Next>(); });
    }
};

struct SharedStatesTest::StateRed : StateTinting {
    void enter(const ValueMap &) override { tintThen<StateBlue>("red"); }
};

struct SharedStatesTest::StateBlue : StateTinting {
    void enter(const ValueMap &) override { tintThen<StateGreen>("blue"); }
};

struct SharedStatesTest::StateGreen : StateTinting {
    void enter(const ValueMap &) override { tintThen<StateRed>("green"); }
};

REGISTER(SharedStatesTest, MonoStateMachine) {
    field("_star", &SharedStatesTest::_star).required();
    state<StateRed>("StateRed");
    state<StateBlue>("StateBlue");
    state<StateGreen>("StateGreen");
}

Ref<SharedStatesTest> SharedStatesTest::Make() {
    return Helpers::create<SharedStatesTest>("dev/sharedStatesTest")->make();
}

// Returns the object itself so that Make() can create and start it in one expression.
Ref<SharedStatesTest> SharedStatesTest::make() {
    toState<StateRed>();
    return this;
}

void SharedStatesTest::started() {
    TransformExtensions::SetCanvasLayer(object(), CanvasManager::Layer::UI);
}
