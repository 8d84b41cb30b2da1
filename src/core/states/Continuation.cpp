/*
 * Ties work to a component on the bearer, so that the first call of the returned function or the
 * component's end runs it, whichever comes first.
 */
#include "core/states/Continuation.h"

#include "engine/object/Callbacks.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"

using namespace engine;

REGISTER(Continuation, Component) {}

std::function<void()> Continuation::Make(SceneObject &bearer, Owner owner, std::function<void()> work) {
    const auto waiting = bearer.add<Continuation>();
    return waiting->_run = once([waiting, owner = std::move(owner), work = std::move(work)] {
               if (waiting)
                   SceneObject::remove(waiting);
               if (const auto held = owner.hold(); work && owner.exists())
                   work();
           });
}

void Continuation::destroyed() {
    // Emptied first, so that the destructor finds nothing left to put off to the next frame.
    if (const auto run = std::exchange(_run, nullptr))
        run();
}

// On a bearer that was hidden all the time, the engine makes no callback.
Continuation::~Continuation() {
    if (_run)
        nextFrame(_run);
}
