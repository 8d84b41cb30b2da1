/*
 * Reads and raises a player's score in the "standing" row, and sorts the Solo tiers around a
 * score. The rank is one more than the number of higher scores, so equal scores share it.
 */
#include "gameserver/rules/Standing.h"

#include "engine/value/ValueList.h"
#include "gameserver/commands/Command.h"

namespace gameserver {

using engine::Value;
using engine::ValueList;
using engine::ValueMap;

std::int64_t standing::score(const Command &command) {
    return score(command, command.player);
}

std::int64_t standing::score(const Command &command, std::int64_t player) {
    return command.rows.at({"server", player, "standing", ""}).number("score");
}

void standing::add(const Command &command, std::int64_t points) {
    command.secret("standing").add("score", points);
}

ValueMap standing::describe(const Command &command, std::int64_t score) {
    // The table's order is from the highest tier down.
    ValueList in, ahead, behind;
    // The highest tier has no upper end, hence -1; each later one ends where the Solo tier above
    // it begins.
    Value exit = -1;
    for (const auto [id, row] : command.tables.rows("tiered_rewards")) {
        if (row["category"].text() != "Solo")
            continue;
        const Value enter = row["enter_score"];
        const ValueMap tier{{"id", row["id"]}, {"enter_score", enter}, {"exit_score", exit}, {"friends", ValueList()}};
        // With tiers from 300, 200 and 100 and a score of 250, 300 is ahead, 200 in and 100
        // behind.
        if (enter.integer() > score)
            ahead.insert(0, tier);
        else
            (in.empty() ? in : behind).add(tier);
        exit = enter;
    }
    const std::int64_t rank = command.rows.countAbove(score) + 1;
    return {{"tiers", ValueMap{{"in", in}, {"ahead", ahead}, {"behind", behind}}},
            {"status", ValueMap{{"rank", rank}, {"score", score}}}};
}

} // namespace gameserver
