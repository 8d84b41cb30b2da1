#pragma once

#include "core/states/MonoStateMachine.h"

// A callback for others to keep, which does nothing once the state was left. It may capture the state and its machine:
//
//     Server::EventSync(whileIn(*this, [this](const ServerRequest::Ref &) { toState<StateLoaded>(); }));
template <class Work> auto whileIn(MonoStateMachine::MonoState &state, Work work) {
    // A machine that is destroyed leaves its state only at the end of the frame.
    const engine::Ref<MonoStateMachine> machine = state.exited() ? nullptr : &state.machine<MonoStateMachine>();
    return [stay = state.weak_from_this(), machine, work = std::move(work)](const auto &...arguments) {
        if (const auto held = stay.lock(); held && machine && !held->exited())
            work(arguments...);
    };
}
