/*
 * Chains up each piece of static state as it is constructed, and resets them newest first.
 */
#include "engine/base/Static.h"

namespace engine {

namespace {
StaticState *first = nullptr;
}

StaticState::StaticState() : _next(first) {
    first = this;
}

void StaticState::resetAll() {
    for (StaticState *state = first; state; state = state->_next)
        state->reset();
}

} // namespace engine
