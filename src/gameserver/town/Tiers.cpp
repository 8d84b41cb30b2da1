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

// The score of the last of the others whom that share of the leaderboard takes in.
std::int64_t scoreOfShare(const std::vector<Score> &others, const Value &share) {
    const double part = engine::convert::parseNumber(engine::convert::toText(share)).value_or(1);
    const auto places = std::max<std::int64_t>(std::int64_t(part * double(others.size() + 1)), 1);
    return places <= std::ssize(others) ? others[std::size_t(places - 1)].points : 0;
}

} // namespace

Tiers::Tiers(const Leaderboard &board) : _board(board) {
    for (const auto [id, row] : board.entry.command.tables.rows("tiered_rewards"))
        if (row["group_id"] == board.entry.type["reward_id"] && row["cohort_method"].text() == "Percent")
            _tiers.insert(_tiers.begin(), {row});
    std::int64_t least = 0;
    for (Tier &tier : _tiers) {
        tier.enterScore =
            std::max({least, tier.row["least_score"].integer(), scoreOfShare(board.others(), tier.row["cohort_max"])});
        least = tier.enterScore + 1;
    }
}

const Tiers::Tier *Tiers::reached(std::int64_t points) const {
    const auto higher = std::ranges::upper_bound(_tiers, points, {}, &Tier::enterScore);
    return higher == _tiers.begin() ? nullptr : &*std::prev(higher);
}

const Tiers::Tier *Tiers::above(std::int64_t points) const {
    const auto higher = std::ranges::upper_bound(_tiers, points, {}, &Tier::enterScore);
    return higher == _tiers.end() ? nullptr : &*higher;
}

ValueMap Tiers::describe(std::int64_t points, const std::vector<std::int64_t> &friends) const {
    std::map<const Tier *, ValueList> friendsIn;
    for (const Score &other : _board.others())
        if (std::ranges::binary_search(friends, other.entrant))
            friendsIn[reached(other.points)].add(_board.show(other)["objectid"]);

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
