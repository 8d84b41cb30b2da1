/*
 * Shows the tree's look through one state for each, starting bare.
 */
#include "events/seasonal/SharedChristmasTree.h"

#include "core/creation/Creation.h"
#include "engine/object/Register.h"

using namespace engine;

REGISTER(SharedChristmasTree, MonoStateMachine) {
    state<StateLevel0>("StateLevel0");
    state<StateLevel1>("StateLevel1");
    state<StateLevel2>("StateLevel2");
    state<StateLevel3>("StateLevel3");
}

Ref<SharedChristmasTree> SharedChristmasTree::Make() {
    return Helpers::create<SharedChristmasTree>("shared/sharedChristmasTree")->make();
}

Ref<SharedChristmasTree> SharedChristmasTree::make() {
    toState<StateLevel0>();
    return this;
}

// The present look is not compared, so level 1 after level 3 goes back to the first. Level 0
// matches no branch and leaves a new tree in the state that make() gave it.
void SharedChristmasTree::setLevel(int level) {
    if (level == 1)
        toState<StateLevel1>();
    else if (level == 2)
        toState<StateLevel2>();
    else if (level == 3 || level == 4)
        toState<StateLevel3>();
}
