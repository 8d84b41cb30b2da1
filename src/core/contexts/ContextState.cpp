/*
 * Calls ready() once the ContextQueue beside it is completed, or on entering the state when there
 * is none or it is through.
 */
#include "core/contexts/ContextState.h"

#include "core/contexts/ContextQueue.h"
#include "engine/object/Register.h"

using namespace engine;

struct ContextState::StateContextQueue : ParentState<ContextState> {
    void enter(const ValueMap &) override {
        const auto queue = GetComponent<ContextQueue>();
        // Without this check a queue already completed would be waited for in vain.
        if (queue && !queue->completed())
            queue->onQueueComplete.listen(this, [this] { _m->ready(); });
        else
            _m->ready();
    }
};

REGISTER(ContextState, MonoStateMachine) {
    state<StateContextQueue>("StateContextQueue");
}

void ContextState::onCreation() {
    MonoStateMachine::onCreation();
    toState<StateContextQueue>();
}
