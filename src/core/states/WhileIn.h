#pragma once

#include "core/states/MonoStateMachine.h"

// A callback for somebody who takes no owner. It does nothing once the state was left or its machine destroyed, so it
// may capture both:
//
//     SharedPopupText::Make("Go!", whileIn(*this, [this] { toState<StateRound>(); }));
template <class Work> auto whileIn(const MonoStateMachine::MonoState &state, Work work) {
    return [owner = engine::Owner(&state), work = std::move(work)](const auto &...arguments) {
        if (const auto held = owner.hold(); owner.exists())
            work(arguments...);
    };
}
