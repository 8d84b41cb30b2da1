#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

namespace gameserver {

class Command;
class Row;
class Rows;

// What neighbours are about to do for a player. Each plan is a row of the server's own, which names the "neighbour" and
// the moment at which it is "due".
namespace plans {

// The row sets, one for each kind of plan.
constexpr const char *friendships = "neighbour_plans", *answers = "unanswered_letters", *pieces = "piece_gifts";

// The row takes whatever else must be known then. An earlier plan with the same key gives way.
Row &make(const Command &command, const char *kind, const std::string &key, std::int64_t neighbour, std::int64_t due);

// Of every kind.
std::vector<Row *> all(Rows &rows, std::int64_t player);

// Does what is due, with the first request from then on. The row stays for some seconds, marked as "done", so that the
// chat can tell of it; it goes at once when `carryOut` says that there was nothing to do any more.
void carryOutDue(const Command &command, const char *kind, std::int64_t longestWait,
                 const std::function<bool(const Row &)> &carryOut);

} // namespace plans
} // namespace gameserver
