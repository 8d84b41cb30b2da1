/*
 * Asks the alternatives in order until one is affordable, so their order in the table decides what
 * is charged.
 */
#include "data/markup/MarrowenMLExpressionOr.h"

MarrowenML::ML MarrowenMLExpressionOr::firstAffordable() const {
    const auto found = std::find_if(_tokens.begin(), _tokens.end(), [](const ML &token) { return token->canAfford(); });
    return found == _tokens.end() ? nullptr : *found;
}

void MarrowenMLExpressionOr::charge() {
    // When none is affordable, the first is charged all the same; an empty group charges nothing.
    if (const ML affordable = firstAffordable())
        affordable->charge();
    else if (!_tokens.empty())
        _tokens.front()->charge();
}

void MarrowenMLExpressionOr::pay() {
    if (!_tokens.empty())
        _tokens.front()->pay();
}
