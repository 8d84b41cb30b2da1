#pragma once

#include "contract/Friends.h"

#include <string_view>

namespace Helpers {

// How the signed-in player stands to that one.
Friendship FriendshipWith(std::string_view userId);

} // namespace Helpers
