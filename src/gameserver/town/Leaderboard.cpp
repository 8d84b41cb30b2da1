/*
 * Takes a picture of a room when constructed: stored scores and those of neighbours are merged,
 * and the entry's own is kept apart from the rest. Ranks are then found by binary search, which
 * relies on the others being sorted from the highest score down.
 */
#include "gameserver/town/Leaderboard.h"

#include "gameserver/commands/Command.h"
#include "gameserver/people/Neighbours.h"

#include <algorithm>

namespace gameserver {

Leaderboard::Leaderboard(const Entry &entry)
    : entry(entry), _others(entry.command.rows.scores(entry.run.id, entry.room())) {
    auto played = neighbours::scores(entry);
    // The entry may have changed since it was saved.
    _own = {entry.entrant, entry.score() + played[entry.entrant]};
    // A club can have both kinds of members.
    if (entry.isOfClub)
        for (Score &club : _others)
            if (const auto members = played.extract(club.entrant))
                club.points += members.mapped();
    for (const auto &[entrant, points] : played)
        _others.push_back({entrant, points});
    // The own entry is dropped here since a stored, perhaps older, copy of it would be listed
    // twice.
    std::erase_if(_others, [this](const Score &other) { return other.points <= 0 || other.entrant == _own.entrant; });
    std::ranges::stable_sort(_others, std::greater(), &Score::points);
}

std::vector<Score> Leaderboard::all() const {
    std::vector<Score> all = _others;
    // An entrant of 0 has no line. The own line goes before others with equal points.
    if (_own.entrant)
        all.insert(all.begin() + rank() - 1, _own);
    return all;
}

std::int64_t Leaderboard::rankWith(std::int64_t points) const {
    // Among others with 50, 30 and 30 points, a score of 30 finds the first 30 and gets rank 2,
    // and 29 gets rank 4.
    return 1 + (std::ranges::lower_bound(_others, points, std::greater(), &Score::points) - _others.begin());
}

engine::ValueMap Leaderboard::show(const Score &score) const {
    Rows &rows = entry.command.rows;
    Row &who = entry.isOfClub ? rows.at({"alliance", score.entrant, "alliances", ""})
                              : rows.at({"user", score.entrant, "users", ""});
    if (who.exists())
        rows.show(who);
    return {{"objectid", std::to_string(score.entrant)},
            {"name", who.text("name")},
            {"rank", rankOf(score)},
            {"score", score.points},
            {"me", int(score.entrant == _own.entrant)}};
}

} // namespace gameserver
