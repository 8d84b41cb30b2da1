#pragma once

#include <string_view>

// How the signed-in player stands to another: `Pending` has asked, `Asked` was asked, `Blocked` has blocked the other,
// `Blockee` was blocked. The row set "friends" holds it as "state".
enum class Friendship { None, Friend, Pending, Asked, Blocked, Blockee };

namespace Helpers {

Friendship FriendshipWith(std::string_view userId);

} // namespace Helpers
