#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace gameserver {

class Rows;
class Tables;

// What the neighbours say in the chat now and then, from the private table "small_talk". Nothing is stored: who says
// what follows from the clock, so all players of a room hear the same, each in their own language. Each day has an
// order of its own, and no line comes twice in it.
struct SmallTalk {
    std::int64_t time = 0;
    std::int64_t speaker = 0;
    std::string name;
    std::string text;

    // The last few lines after one moment and up to another, the oldest first: in a club's room, or with 0 in the
    // town's.
    static std::vector<SmallTalk> between(const Tables &tables, Rows &rows, std::int64_t club,
                                          const std::string &language, std::int64_t after, std::int64_t until);
    // When that room may hear its next line.
    static std::int64_t nextAfter(std::int64_t club, std::int64_t moment);
};

} // namespace gameserver
