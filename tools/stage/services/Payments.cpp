/*
 * Turns a script's word into the way a payment ends, and answers an unknown word with a list of
 * the choices.
 */
#include "tools/stage/services/Payments.h"

#include "engine/value/Enum.h"
#include "tools/stage/Words.h"

namespace stage {

engine::Checkout::Ending paymentNamed(std::string_view name) {
    if (const auto ending = engine::parseAuthoredEnum<engine::Checkout::Ending>(name))
        return *ending;
    throw Failure("a store is paid, cancelled, declined, deferred, silent or closed");
}

} // namespace stage
