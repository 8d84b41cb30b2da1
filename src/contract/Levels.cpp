/*
 * Checks layouts and answers questions about how their cards lie. mistakeOfRounds goes through the
 * rounds card by card and reports the first mistake it meets. The other functions read card fields
 * without checking them, so a layout from outside should pass it first. The search for blocked
 * keys builds on the order from cardsFromBelow and on the outlines of cards.
 */
#include "contract/Levels.h"

#include "contract/CardOutline.h"
#include "contract/Rank.h"
#include "contract/Trap.h"
#include "engine/value/Digest.h"
#include "engine/value/Json.h"
#include "engine/value/ValueList.h"

#include <algorithm>
#include <cmath>
#include <ranges>

using engine::Value;

std::string versionOfLevel(const engine::ValueMap &level) {
    return engine::digest::md5(engine::json::encode(level));
}

// The comparison is negated so that NaN, which compares false with everything, is refused too.
// Sizes are checked before the rank is read as an integer.
static std::string mistakeOfCard(const Value &card) {
    constexpr double largest = 1e6;
    for (const char *key : {"x", "y", "z", "cardNum", "face_down"})
        if (!card[key].isNumber() || !(std::abs(card[key].number()) <= largest))
            return std::string("a card has no usable \"") + key + '"';
    const std::int64_t rank = card["cardNum"].integer();
    return rank < Rank::Wild || rank > Rank::King ? "there is no rank " + std::to_string(rank) : "";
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

std::vector<Value> cardsFromBelow(const Value &round) {
    const engine::ValueList written = round.list();
    std::vector<Value> cards(written.begin(), written.end());
    // The sort must be stable: it keeps cards with equal "z" in their written order.
    std::ranges::stable_sort(cards, {}, [](const Value &card) { return card["z"].integer(); });
    return cards;
}

static bool isTrapped(const Value &card, Trap trap) {
    return card["trap"].integer() == int(trap);
}

bool hasTrap(const Value &round, Trap trap) {
    return std::ranges::any_of(round.list(), [&](const Value &card) { return isTrapped(card, trap); });
}

// Goes from the top down, so whatever could cover a card has been judged before it. A lock over a
// plain card over a key gives true even if lock and key don't touch, because the plain card became
// stuck in between.
bool hasLockAboveKey(const Value &round) {
    std::vector<CardOutline> stuck; // the locks, and all that lies below them
    for (const Value &card : cardsFromBelow(round) | std::views::reverse) {
        const CardOutline outline(card);
        const auto covers = [&](const CardOutline &upper) { return upper.overlaps(outline); };
        if (!isTrapped(card, Trap::Lock) && std::ranges::none_of(stuck, covers))
            continue;
        if (isTrapped(card, Trap::Key))
            return true;
        stuck.push_back(outline);
    }
    return false;
}
