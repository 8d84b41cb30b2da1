#pragma once

#include <cstdint>
#include <map>
#include <string_view>

namespace gameserver {

class Command;
class Entry;

// The townsfolk of the table "neighbours", whom the server plays. They have rows like any player, under ids that no
// real one gets. Their scores aren't stored: they follow from the run and the clock, and only ever rise.
namespace neighbours {

constexpr std::int64_t highestId = 1000;

// Gives them their rows and their clubs, anew each day and when the table has changed.
void moveIn(const Command &command);
// Puts what their clubs say about themselves into that language, but for what a player has written since.
void speak(const Command &command, std::string_view language);
// When that one last looked in. The zealous come every few minutes, the others about once a day.
std::int64_t lastSeen(const Command &command, std::int64_t neighbour);
// What that one's player card says of "wins", for example. It follows from level and zeal.
std::int64_t statistic(const Command &command, std::int64_t neighbour, std::string_view key);

// What they have scored by now in the run of that entry, by entrant: in a club event the members of a club together.
// Only those who sit in the entry's room.
std::map<std::int64_t, std::int64_t> scores(const Entry &entry);
// The score of one of them, before it is rounded down to the type's "score_step".
std::int64_t progress(const Entry &entry, std::int64_t neighbour);
// The sum of them all, wherever they sit.
std::int64_t total(const Entry &entry);

} // namespace neighbours
} // namespace gameserver
