/*
 * Makes the stack's object from its template, whose registered fields supply the three places that
 * the getters hand out to the stack.
 */
#include "ui/modals/SharedModalStack.h"

#include "core/creation/Creation.h"
#include "engine/object/Register.h"

using namespace engine;

REGISTER(SharedModalStack, Component) {
    field("_top", &SharedModalStack::_top);
    field("_background", &SharedModalStack::_background);
    field("_bottom", &SharedModalStack::_bottom);
}

Ref<SharedModalStack> SharedModalStack::Make() {
    return Helpers::create<SharedModalStack>("shared/sharedModalStack")->make();
}
