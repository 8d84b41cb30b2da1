/*
 * Steps through authored items by handing each a callback that starts the next one; an item that
 * never calls it ends the sequence there.
 */
#include "core/actions/ActionSequence.h"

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
    // With three items, the callback of the last one makes the index 3, and runItem() then does
    // nothing.
    ++_index;
    runItem();
}

void ActionSequence::runItem() {
    if (_index < sequence.size())
        sequence[_index]->run([self = Ref(this)] {
            // An item may finish long after it was started, when this component may be gone.
            if (self)
                self->doNext();
        });
}

void ActionSequence::SetField(Registered &object, std::string_view fieldName, const Value &value) {
    const Field *field = ClassInfo::of(object).field(fieldName);
    // fieldsWritten() follows a write that was accepted; an unknown field or a refused value
    // changes nothing.
    if (field && field->set(object, value, sceneContext()))
        object.fieldsWritten();
}

Value ActionSequence::fieldOf(const Registered &object, std::string_view fieldName) {
    const Field *field = ClassInfo::of(object).field(fieldName);
    return field ? field->get(object) : Value();
}
