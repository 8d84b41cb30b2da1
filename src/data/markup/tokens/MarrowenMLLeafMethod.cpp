/*
 * Calls the registered method that the token names and compares its number with the target.
 */
#include "data/markup/tokens/MarrowenMLLeafMethod.h"

#include "engine/object/ClassInfo.h"
#include "engine/value/Convert.h"

using namespace engine;

std::optional<double> MarrowenMLLeafMethod::result() const {
    const ClassInfo *methods = ClassInfo::find("MMLMethods");
    const Method *method = methods ? methods->method(text("method")) : nullptr;
    return method ? std::optional(convert::toDouble(method->call(nullptr, {}))) : std::nullopt;
}

bool MarrowenMLLeafMethod::canAfford() {
    // An unknown method must not pass for 0, which would meet a condition such as "<" 5.
    const auto number = result();
    return number && compare(*number);
}
