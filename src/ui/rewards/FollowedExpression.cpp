/*
 * Holds one expression and its subscription, and disposes the old expression when another replaces
 * it.
 */
#include "ui/rewards/FollowedExpression.h"

using namespace engine;

void FollowedExpression::follow(MarrowenML::ML expression, Owner owner, std::function<void()> changed,
                                float frequency) {
    // Following the same expression again must not dispose it; only its subscription is replaced.
    if (expression != _expression)
        stop();
    _expression = std::move(expression);
    if (!_expression)
        return;
    _expression->activateEvents(frequency);
    _reports = _expression->onProgress.add(std::move(owner), [changed](const MarrowenML::ML &) { changed(); });
}

void FollowedExpression::stop() {
    _reports = {};
    if (_expression)
        _expression->dispose();
}
