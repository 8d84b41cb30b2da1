/*
 * Gives displays and the selector one shared way from bound data to an expression; text is parsed
 * only as a fallback.
 */
#include "ui/rewards/MLDisplayBase.h"

#include "data/markup/Expressions.h"
#include "data/markup/MarrowenMLNode.h"
#include "engine/object/Register.h"

using namespace engine;

REGISTER(MLDisplayBase, Component) {}

MarrowenML::ML MLDisplayBase::expressionOf(const Value &data) {
    const auto expression = Helpers::GetMML(data);
    return expression ? expression : MarrowenML::Make(convert::toText(data));
}
