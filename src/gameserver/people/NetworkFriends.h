#pragma once

#include "engine/value/ValueList.h"

#include <cstdint>

namespace gameserver {

class Command;

// The neighbours who are on the social network, by the table "network_friends". There they are everybody's friends. Of
// real players the server knows no account: it couldn't ask the network whether it is theirs.
namespace networkFriends {

// Their player ids, and the client gets their rows "users"; none for a player who has never signed in there.
engine::ValueList show(const Command &command);
// The player with that id on the network; 0 when there is none.
std::int64_t playerOf(const Command &command, std::int64_t networkId);

} // namespace networkFriends
} // namespace gameserver
