/*
 * Plays a list of steps by callback: each step receives a function that moves the index on and
 * starts the next. Past the last step nothing more is started, and nobody is told.
 */
#include "core/ActionSequence.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(ActionSequence, Component) {
    field("_playOnStart", &ActionSequence::_playOnStart);
    field("sequence", &ActionSequence::sequence);
    method("run", &ActionSequence::run);
    method("doNext", &ActionSequence::doNext);
}

void ActionSequence::started() {
    if (_playOnStart)
        run();
}

void ActionSequence::run() {
    _index = 0;
    runItem();
}

void ActionSequence::doNext() {
    ++_index;
    runItem();
}

void ActionSequence::runItem() {
    // The sequence may be gone by the time a step finishes, so the callback checks its reference
    // first.
    if (_index < sequence.size())
        sequence[_index]->run([self = Ref(this)] {
            if (self)
                self->doNext();
        });
}
