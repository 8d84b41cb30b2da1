/*
 * Counts nested steps in one shared depth and unwinds them all by an exception once a hundred are
 * open.
 */
#include "data/markup/CircleGuard.h"

#include "engine/base/Log.h"
#include "engine/value/Convert.h"

namespace {

constexpr int deepest = 100;
int depth = 0;

} // namespace

CircleGuard::CircleGuard() {
    // Throws before counting, since no destructor runs for a guard whose constructor threw.
    if (depth == deepest)
        throw TooDeep();
    ++depth;
}

CircleGuard::~CircleGuard() {
    --depth;
}

void CircleGuard::passOnOrReport(const engine::Value &subject) const {
    // The guard that asks still counts itself, so 1 means the outermost step.
    if (depth > 1)
        throw;
    engine::log::error("This leads back to itself: " + engine::convert::toText(subject));
}
