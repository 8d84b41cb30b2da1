/*
 * Turns the token markup of prices and rewards into plain amounts and back, and does the sums and
 * checks on them. An Amount keeps no operator, so a price and a reward look alike once read, and
 * writing always makes a reward. What reading would silently pass over is what checkAmounts
 * refuses with an exception.
 */
#include "gameserver/rules/Amount.h"

#include "contract/ShownPrice.h"
#include "engine/value/Convert.h"
#include "engine/value/ValueMap.h"
#include "gameserver/rules/Tokens.h"

#include <algorithm>
#include <stdexcept>

namespace gameserver {

using engine::Value;
using engine::convert::toText;

// The level is settled here: each count is the token's target at that level, and the amounts no
// longer depend on it.
std::vector<Amount> readAmounts(const Value &markup, int level) {
    std::vector<Amount> amounts;
    for (const Value &token : tokens::read(markup))
        if (token["type"].text() == "cell")
            amounts.push_back({toText(token["rowSet"]), toText(token["rowKey"]), toText(token["column"]),
                               tokens::target(token, level)});
    return amounts;
}

std::string inWords(const std::vector<Amount> &amounts) {
    ShownPrice words;
    for (const Amount &amount : amounts)
        words.add(amount.rowSet, amount.rowKey, amount.column, amount.count);
    return words.text();
}

engine::ValueList writeAmounts(const std::vector<Amount> &reward) {
    engine::ValueList markup;
    for (const Amount &amount : reward)
        markup.add(engine::ValueMap{{"type", "cell"},
                                    {"rowSet", amount.rowSet},
                                    {"rowKey", amount.rowKey},
                                    {"column", amount.column},
                                    {"operator", "+="},
                                    {"target", amount.count}});
    return markup;
}

// Both lists are copies that get used up, so that no payment is counted twice. With 40 and 30 of
// the same kind in the reward and 50 paid, the first takes 40 and the second the remaining 10,
// which leaves 20 to be paid.
std::vector<Amount> unpaidPart(std::vector<Amount> reward, std::vector<Amount> paid) {
    for (Amount &amount : reward)
        for (Amount &part : paid)
            if (amount.isOfSameKind(part)) {
                const std::int64_t covered = std::min(amount.count, part.count);
                amount.count -= covered;
                part.count -= covered;
            }
    std::erase_if(reward, [](const Amount &amount) { return amount.count <= 0; });
    return reward;
}

void checkAmounts(const Value &markup, int lowest, int highest) {
    // This comes before the tokens are read, so that a bare number gets a message that tells how
    // to write it.
    if (markup.isNumber())
        throw std::invalid_argument("a number alone doesn't say of what; write \"needs " + toText(markup) +
                                    " coins\" or \"gives " + toText(markup) + " coins\"");
    for (const Value &token : tokens::readChecked(markup)) {
        if (token["type"].text() != "cell")
            tokens::notUnderstood("type", token["type"]);
        tokens::checkCell(token);
        // Both ends are included, because a value function may give a whole number at one level
        // and not at the next.
        for (int level = lowest; level <= highest; ++level)
            tokens::checkAmount(token, level);
        if (const std::string operation = token["operator"].text(); operation != ">=" && operation != "+=")
            tokens::notUnderstood("operator", operation);
        // An Amount has no place for these keys: with a "req", for example, readAmounts would
        // return the amount whether or not the requirement is met.
        for (const char *key : {"req", "relative", "object"})
            if (!token[key].isNone())
                tokens::notUnderstood("key", key);
    }
}

} // namespace gameserver
