#pragma once

#include "engine/services/Checkout.h"

#include <string_view>

namespace stage {

// How paying with real money ends, by its name in small letters; throws a Failure if there is none.
engine::Checkout::Ending paymentNamed(std::string_view name);

} // namespace stage
