#include "ui/lists/MonoPoolable.h"

#include "engine/object/Register.h"
#include "ui/lists/MonoPooler.h"

REGISTER(MonoPoolable, MonoStateMachine) {
    field("source", &MonoPoolable::source);
    method("returnToPool", &MonoPoolable::returnToPool);
}

void MonoPoolable::returnToPool() {
    MonoPooler::Return(&object());
}

void MonoPoolable::didEnterPool() {
    onPoolEnter.raise();
}

void MonoPoolable::didExitPool() {
    ++_poolAge;
    onPoolExit.raise();
}
