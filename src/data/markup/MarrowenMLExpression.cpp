/*
 * Builds the alternatives of an "or" token and passes charging and paying on to them; without
 * alternatives both do nothing.
 */
#include "data/markup/MarrowenMLExpression.h"

using namespace engine;

MarrowenMLExpression::MarrowenMLExpression(const ValueMap &data, const Scope &scope) : MarrowenMLLeaf(data, scope) {
    if (text("operator") == "or" && data["ml"].isList())
        _node = std::make_shared<MarrowenMLExpressionOr>(data["ml"].list(), *scope);
}

void MarrowenMLExpression::charge() {
    if (_node)
        _node->charge();
}

void MarrowenMLExpression::pay() {
    if (_node)
        _node->pay();
}
