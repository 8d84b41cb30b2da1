#pragma once

#include "engine/value/ValueMap.h"

#include <functional>
#include <string>

// Reads the social network's data. Every question is answered exactly once, in a later frame: a network that stays
// silent counts as one that has failed, and a failure is an answer without "data".
namespace SocialGraph {

using Reader = std::function<void(const engine::ValueMap &)>;

inline constexpr const char *Friends = "/me/friends?limit=500"; // those who play
inline constexpr const char *InvitableFriends = "/me/invitable_friends?limit=500";
inline constexpr const char *Requests = "/me/apprequests?limit=100"; // sent to the player

void get(const std::string &path, Reader answer);
// Hands over the entries of a list, page after page, then calls `done`. A page that fails ends the list.
void readPages(const std::string &path, Reader entry, std::function<void()> done);
// Nobody learns whether it worked.
void remove(const std::string &id);

} // namespace SocialGraph
