#pragma once

// How a player stands to another: `Pending` has asked, `Asked` was asked, `Blocked` has blocked the other, `Blockee`
// was blocked. The row set "friends" holds it as "state", by name, and no row for `None`.
enum class Friendship { None, Friend, Pending, Asked, Blocked, Blockee };

// What a player can say to a friend request.
namespace FriendReply {

enum Reply : int { Accept = 1, Decline = 2, Block = 3 };

} // namespace FriendReply
