/*
 * Makes an expression of each alternative and adds up their progress, targets and offsets, whether
 * or not they are met.
 */
#include "data/markup/MarrowenMLExpressionBase.h"

#include <numeric>

using namespace engine;

MarrowenMLExpressionBase::MarrowenMLExpressionBase(const ValueList &alternatives, MarrowenMLNode::Scope scope)
    : _scope(std::move(scope)) {
    // Each node makes a scope of its own from these three values; its other settings start at
    // their defaults.
    for (const Value &alternative : alternatives)
        _tokens.push_back(
            std::make_shared<MarrowenMLNode>(alternative.list(), _scope.funcLevel, _scope.who, _scope.vars));
}

double MarrowenMLExpressionBase::progress() {
    // The start must be 0.0: with a plain 0 the sum would be an int, cut at each step, and 0.5 +
    // 0.5 would give 0.
    return std::accumulate(_tokens.begin(), _tokens.end(), 0.0,
                           [](double sum, const ML &token) { return sum + token->progress(); });
}

double MarrowenMLExpressionBase::target() {
    return std::accumulate(_tokens.begin(), _tokens.end(), 0.0,
                           [](double sum, const ML &token) { return sum + token->target(); });
}

double MarrowenMLExpressionBase::relativeOffset() {
    return std::accumulate(_tokens.begin(), _tokens.end(), 0.0,
                           [](double sum, const ML &token) { return sum + token->relativeOffset(); });
}

void MarrowenMLExpressionBase::merge(const ML &with) {
    // The active tokens of an expression become separate alternatives. Anything else is added as
    // it is, shared and not copied.
    if (std::dynamic_pointer_cast<MarrowenMLNode>(with))
        for (const ML &token : with->tokens())
            _tokens.push_back(token);
    else
        _tokens.push_back(with);
}

Value MarrowenMLExpressionBase::asArray() {
    ValueList list;
    for (const ML &token : _tokens)
        list.add(token->asArray());
    return list;
}
