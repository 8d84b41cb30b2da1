/*
 * Turns a leaderboard into a ladder of tiers with a score bar for each, and tells where given
 * points stand on it. The constructor picks the tiers and works out their bars once; the lookups
 * then search these by score, and the description for the game builds on the lookups. The bars
 * must stay strictly ascending, since the searches are binary. The board is held by reference and
 * asked again later, so it has to outlive this object.
 */
#include "gameserver/town/Tiers.h"

#include "engine/value/Convert.h"
#include "gameserver/commands/Command.h"
#include "gameserver/town/Leaderboard.h"

#include <algorithm>

namespace gameserver {

using engine::Value;
using engine::ValueList;
using engine::ValueMap;

namespace {

// How many of so many entrants the tier takes.
std::int64_t placesOf(const Value &tier, std::size_t entrants) {
    // A share that can't be read counts as 1, so the tier takes everyone. Fractions are cut off,
    // but one place remains: 0.25 of 10 entrants gives 2, and of 3 gives 1 instead of 0.
    const double share = engine::convert::parseNumber(engine::convert::toText(tier["cohort_max"])).value_or(1);
    return std::max<std::int64_t>(std::int64_t(share * double(entrants)), 1);
}

} // namespace

Tiers::Tiers(const Leaderboard &board) : _board(board) {
    // Each row goes to the front, which reverses the table's order: the table has to list the
    // highest tier first.
    for (const auto [id, row] : board.entry.command.tables.rows("tiered_rewards"))
        if (row["group_id"] == board.entry.type["reward_id"] && row["cohort_method"].text() == "Percent")
            _tiers.insert(_tiers.begin(), {row});
    const std::vector<Score> &others = board.others();
    std::int64_t least = 0;
    for (Tier &tier : _tiers) {
        const std::int64_t places = placesOf(tier.row, others.size() + 1);
        const std::int64_t lastPlace = places <= std::ssize(others) ? others[std::size_t(places - 1)].points : 0;
        // Bars that would coincide are pushed apart by one point: 0, 0 and 500 become 0, 1 and
        // 500.
        tier.enterScore = std::max({least, tier.row["least_score"].integer(), lastPlace});
        least = tier.enterScore + 1;
    }
}

const Tiers::Tier *Tiers::reached(std::int64_t points) const {
    // With bars at 0, 100 and 500, 100 points find 500 as the first higher bar, and the tier
    // before it is reached.
    const auto higher = std::ranges::upper_bound(_tiers, points, {}, &Tier::enterScore);
    return higher == _tiers.begin() ? nullptr : &*std::prev(higher);
}

const Tiers::Tier *Tiers::above(std::int64_t points) const {
    const auto higher = std::ranges::upper_bound(_tiers, points, {}, &Tier::enterScore);
    return higher == _tiers.end() ? nullptr : &*higher;
}

const Tiers::Tier *Tiers::tierOf(const Score &other) const {
    const Tier *highest = nullptr;
    for (const Tier &tier : _tiers)
        if (other.points >= tier.row["least_score"].integer() &&
            _board.rankOf(other) <= placesOf(tier.row, _board.others().size() + 1))
            highest = &tier;
    return highest;
}

ValueMap Tiers::describe(std::int64_t points, const std::vector<std::int64_t> &friends) const {
    std::map<const Tier *, ValueList> friendsIn;
    // The binary search needs the ids ascending. A friend without a tier lands under the null key,
    // which no tier reads.
    for (const Score &other : _board.others())
        if (std::ranges::binary_search(friends, other.entrant))
            friendsIn[tierOf(other)].add(_board.show(other)["objectid"]);

    ValueList in, ahead, behind; // the nearest first
    for (const Tier &tier : _tiers) {
        // The highest has no end: its bar is full.
        const Tier *const next = above(tier.enterScore);
        const ValueMap record{{"id", tier.row["id"]},
                              {"enter_score", tier.enterScore},
                              {"exit_score", next ? next->enterScore : std::max(points, tier.enterScore + 1)},
                              {"friends", friendsIn[&tier]}};
        if (&tier == reached(points))
            in.add(record);
        else if (tier.enterScore > points)
            ahead.add(record);
        else
            behind.insert(0, record);
    }
    return {{"tiers", ValueMap{{"in", in}, {"ahead", ahead}, {"behind", behind}}},
            {"status", ValueMap{{"rank", _board.rankWith(points)}, {"score", points}}}};
}

} // namespace gameserver
