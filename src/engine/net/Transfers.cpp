#include "engine/net/Transfers.h"

namespace engine {

void Transfers::finish() {}

} // namespace engine
