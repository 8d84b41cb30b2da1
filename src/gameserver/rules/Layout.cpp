#include "gameserver/rules/Layout.h"

#include "engine/value/Json.h"
#include "engine/value/ValueList.h"

#include <algorithm>
#include <cmath>

namespace gameserver {

using engine::Value;

namespace {

std::string mistakeOfCard(const Value &card) {
    constexpr double largest = 1e6;
    constexpr int king = 13;
    for (const char *key : {"x", "y", "z", "cardNum", "face_down"})
        if (!card[key].isNumber() || !(std::abs(card[key].number()) <= largest))
            return std::string("a card has no usable \"") + key + '"';
    const std::int64_t rank = card["cardNum"].integer();
    return rank < 0 || rank > king ? "there is no rank " + std::to_string(rank) : "";
}

std::string mistakeOfRounds(const engine::ValueList &rounds) {
    if (rounds.empty())
        return "the layout has no rounds";
    for (const Value &round : rounds) {
        if (!round.isList())
            return "a round is no list of cards";
        for (const Value &card : round.list())
            if (std::string mistake = mistakeOfCard(card); !mistake.empty())
                return mistake;
    }
    return {};
}

} // namespace

Layout::Layout(std::string_view text) {
    const Value layout = engine::json::decode(text);
    const engine::ValueList rounds = layout["rounds"].list();
    _text = engine::json::encode(layout);
    _mistake = mistakeOfRounds(rounds);
    _hasEmptyRound = std::ranges::any_of(rounds, [](const Value &round) { return round.list().empty(); });
}

} // namespace gameserver
