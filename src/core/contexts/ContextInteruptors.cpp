/*
 * Runs a screen context's interuptors through three states. It waits until the ContextQueue beside
 * it is completed, then idles, and hands the screen to the first interuptor that wants it. When
 * that one calls back, it idles again and asks them anew.
 */
#include "core/contexts/ContextInteruptors.h"

#include "core/contexts/ContextQueue.h"
#include "engine/object/Register.h"

#include <algorithm>

using namespace engine;

struct ContextInteruptors::StateQueueInProgress : ParentState<ContextInteruptors> {
    void enter(const ValueMap &) override {
        const auto queue = GetComponent<ContextQueue>();
        // A completed queue has raised its event already; waiting for it would leave the context
        // stuck here.
        if (queue && !queue->completed())
            queue->onQueueComplete.listen(this, [this] { toState<StateIdle>(); });
        else
            toState<StateIdle>();
    }
};

struct ContextInteruptors::StateIdle : ParentState<ContextInteruptors> {
    void enter(const ValueMap &) override {
        const auto &interuptors = _m->_interuptors;
        // The order of registration is the order of precedence.
        const auto first = std::ranges::find_if(interuptors, &Interuptor::shouldInterupt);
        if (first != interuptors.end()) {
            _m->interupted(**first);
            return;
        }
        _listeners = true;
        for (const auto &interuptor : interuptors)
            interuptor->on();
    }
    void exit() override {
        if (_listeners)
            for (const auto &interuptor : _m->_interuptors)
                interuptor->off();
    }

    bool _listeners = false;
};

struct ContextInteruptors::StateInterupted : ParentState<ContextInteruptors> {};

REGISTER(ContextInteruptors, MonoStateMachine) {
    state<StateQueueInProgress>("StateQueueInProgress");
    state<StateIdle>("StateIdle");
    state<StateInterupted>("StateInterupted");
}

void ContextInteruptors::onCreation() {
    MonoStateMachine::onCreation();
    registerInteruptors();
    toState<StateQueueInProgress>();
}

void ContextInteruptors::addInteruptor(std::shared_ptr<Interuptor> interuptor) {
    interuptor->setInteruptor([self = Ref(this)](Interuptor &asking) {
        // Asks are heeded in the idle state only, so two can't hold the screen together.
        if (self && self->isIn<StateIdle>())
            self->interupted(asking);
    });
    _interuptors.push_back(std::move(interuptor));
}

void ContextInteruptors::interupted(Interuptor &interuptor) {
    // Leaves the idle state before handling, which switches the interuptors off and lets a handler
    // that calls back at once end in idle.
    toState<StateInterupted>();
    interuptor.handle([self = Ref(this)] {
        if (self)
            self->toState<StateIdle>();
    });
}
