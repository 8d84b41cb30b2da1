/*
 * Holds alternatives as a list of tokens, each built as a node of its own. Whether it can be
 * afforded and what is charged depend on the first affordable token, while progress, target and
 * offset are sums over all of them.
 */
#include "data/MarrowenMLExpressionOr.h"

#include <numeric>

using namespace engine;

MarrowenMLExpressionOr::MarrowenMLExpressionOr(const ValueList &alternatives, MarrowenMLNode::Scope scope)
    : _scope(std::move(scope)) {
    // Reads _scope because the parameter has been moved from by now.
    for (const Value &alternative : alternatives)
        _tokens.push_back(
            std::make_shared<MarrowenMLNode>(alternative.list(), _scope.funcLevel, _scope.who, _scope.vars));
}

// Null when no alternative is affordable, and so for an empty list too. Among several, the
// earliest in the list is taken.
MarrowenML::ML MarrowenMLExpressionOr::firstAffordable() const {
    const auto found = std::find_if(_tokens.begin(), _tokens.end(), [](const ML &token) { return token->canAfford(); });
    return found == _tokens.end() ? nullptr : *found;
}

bool MarrowenMLExpressionOr::canAfford() {
    return firstAffordable() != nullptr;
}

double MarrowenMLExpressionOr::progress() {
    return std::accumulate(_tokens.begin(), _tokens.end(), 0.0,
                           [](double sum, const ML &token) { return sum + token->progress(); });
}

// A sum, not the target of one alternative: targets of 100 and 5 give 105.
double MarrowenMLExpressionOr::target() {
    return std::accumulate(_tokens.begin(), _tokens.end(), 0.0,
                           [](double sum, const ML &token) { return sum + token->target(); });
}

double MarrowenMLExpressionOr::relativeOffset() {
    return std::accumulate(_tokens.begin(), _tokens.end(), 0.0,
                           [](double sum, const ML &token) { return sum + token->relativeOffset(); });
}

void MarrowenMLExpressionOr::charge() {
    if (const ML affordable = firstAffordable())
        affordable->charge();
    else if (!_tokens.empty())
        _tokens.front()->charge();
}

void MarrowenMLExpressionOr::pay() {
    if (!_tokens.empty())
        _tokens.front()->pay();
}

// A node is taken apart and each of its tokens becomes an alternative; anything else is added
// whole. The tokens are shared with the other expression, not copied.
void MarrowenMLExpressionOr::merge(const ML &with) {
    if (std::dynamic_pointer_cast<MarrowenMLNode>(with))
        for (const ML &token : with->tokens())
            _tokens.push_back(token);
    else
        _tokens.push_back(with);
}

Value MarrowenMLExpressionOr::asArray() {
    ValueList list;
    for (const ML &token : _tokens)
        list.add(token->asArray());
    return list;
}
