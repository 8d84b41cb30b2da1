#pragma once

#include "engine/base/Owner.h"

#include <functional>

namespace engine {

// Like `after`, again and again, for as long as the callback says true and its owner lives. The repeats ask for no
// memory, so a screen at rest may poll with it.
void every(float seconds, Owner owner, std::function<bool()> callback);

} // namespace engine
