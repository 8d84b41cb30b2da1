/*
 * Runs the steps in the order they were added, each starting the next through the callback it is
 * given.
 */
#include "core/contexts/ContextQueue.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(ContextQueue, Component) {}

Hook &ContextQueue::getHook(const std::string &step) {
    return _hooks[step];
}

void ContextQueue::started() {
    addSteps();
    onQueueStart.raise();
    goOn();
}

void ContextQueue::goOn() {
    if (_queue.empty()) {
        _completed = true;
        onQueueComplete.raise();
        return;
    }
    const StepDefinition next = std::move(_queue.front());
    _queue.pop();
    const auto proceed = [self = Ref(this)] {
        if (self)
            self->goOn();
    };
    const auto done = [self = Ref(this), name = next.step, proceed] {
        if (self)
            self->onQueueAfterStep.raise(name);
        proceed();
    };
    // The hook gets both ways on: run the action, or skip it, which goes on without raising
    // onQueueAfterStep.
    getHook(next.step).run([next, done] { next.action(done); }, proceed);
}
