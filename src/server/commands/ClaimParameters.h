#pragma once

#include "server/requests/ServerRequest.h"

namespace Helpers {

// Goes with a claim: whether the server may turn items that the player can't use into others.
inline ServerData ServerAdditionalParameters(bool convertItems) {
    return convertItems ? ServerData{{"item_conversions_auto", "1"}} : ServerData{};
}

} // namespace Helpers
