#pragma once

#include "social/network/FacebookFriendsList.h"
#include "ui/binding/TieInDataSource.h"

class User;

// Questions to the social network whose answers are ready to be shown. Each callback runs exactly once.
namespace FacebookHelpers {

using ListType = FacebookFriendsList::ListType;
using Rows = std::vector<TieInDataSource>;

void IsFriendsWithMe(const std::shared_ptr<User> &other, std::function<void(bool)> callback);
// The network's entries with "picture" and "installed". Here `All` and `Invitable` ask for those who don't play, too.
void GetFriendsList(ListType listType, std::function<void(const Rows &)> callback);
// The network's entries with "send_name", "recipient_name", "picture" and "sender_facebook_id".
void GetPendingRequests(std::function<void(const Rows &)> callback);

} // namespace FacebookHelpers
