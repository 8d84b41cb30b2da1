#pragma once

#include "engine/value/Value.h"
#include "gameserver/rules/Ids.h"

#include <cstdint>
#include <string>
#include <vector>

namespace gameserver {

// So much of something in a price or a reward: 40 in the column "amount" of the row 2 of "currencies".
struct Amount {
    std::string rowSet;
    std::string rowKey;
    std::string column;
    std::int64_t count = 0;

    bool isOf(Currency currency) const { return rowSet == "currencies" && rowKey == keyOf(currency); }
    bool isOfSameKind(const Amount &other) const {
        return rowSet == other.rowSet && rowKey == other.rowKey && column == other.column;
    }
};

// Reads a list of tokens, also as JSON text. Amounts may be value functions of the level, such as the number of
// purchases so far. Whatever is no amount of a row is left out.
std::vector<Amount> readAmounts(const engine::Value &markup, int level = 1);
// As a ShownPrice tells them, whatever their order.
std::string inWords(const std::vector<Amount> &amounts);
// A reward of these, as the game reads it.
engine::ValueList writeAmounts(const std::vector<Amount> &reward);
// What of a reward is still to be paid after that much was. Nothing is taken back.
std::vector<Amount> unpaidPart(std::vector<Amount> reward, std::vector<Amount> paid);

// Throws std::invalid_argument when a price or reward has more in it than amounts to take or to add, or one of them is
// no whole number at one of the levels.
void checkAmounts(const engine::Value &markup, int lowest = 1, int highest = 1);

} // namespace gameserver
