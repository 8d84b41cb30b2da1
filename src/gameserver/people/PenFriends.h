#pragma once

#include <cstdint>
#include <string>

namespace gameserver {

class Command;

// The neighbours' side of the post: one who gets a letter answers a minute later, with a line of "message_templates".
namespace penFriends {

// Several letters in that minute get one answer.
void receive(const Command &command, std::int64_t neighbour, const std::string &letter);
// Before each request: posts the answers that are due.
void settle(const Command &command);

} // namespace penFriends
} // namespace gameserver
