/*
 * Examines the rounds of a level once, when a Layout is made, and keeps the findings for later
 * questions. obstacleToApproval reads them together with the level's own columns and words the
 * first obstacle it meets; an empty text means that there is none.
 */
#include "gameserver/rules/Layout.h"

#include "contract/Levels.h"
#include "contract/Trap.h"
#include "engine/value/Json.h"
#include "engine/value/ValueList.h"

#include <algorithm>

namespace gameserver {

using engine::Value;

Layout::Layout(std::string_view text) {
    const Value layout = engine::json::decode(text);
    const engine::ValueList rounds = layout["rounds"].list();
    _text = engine::json::encode(layout);
    _mistake = mistakeOfRounds(rounds);
    _hasEmptyRound = std::ranges::any_of(rounds, [](const Value &round) { return round.list().empty(); });
    // Rounds are numbered from 1, so that 0 can mean that none was found. The first faulty round
    // is kept, and each is judged alone: a key in another round doesn't help.
    for (int number = 1; const Value &round : rounds) {
        _cardCount += round.list().size();
        if (!_roundWithoutKey && hasTrap(round, Trap::Lock) && !hasTrap(round, Trap::Key))
            _roundWithoutKey = number;
        if (!_roundWithLockAboveKey && hasLockAboveKey(round))
            _roundWithLockAboveKey = number;
        ++number;
    }
}

std::string obstacleToApproval(const engine::ValueMap &level) {
    const Layout layout(level["layout"].text());
    // The count is made signed, so that comparing it with the streak stays a signed comparison.
    const std::int64_t streak = level["min_streak"].integer(), cards = std::int64_t(layout.cardCount());
    const auto with = [](const std::string &fault) { return "a level with " + fault + " can't be approved"; };
    if (!layout.isPlayable())
        return with("an empty round");
    if (level["face_down_stack"].integer() <= 0) // a tester's deck never runs out
        return "a level without a deck can't be approved";
    if (layout.roundWithoutKey())
        return with("a lock but no key in round " + std::to_string(layout.roundWithoutKey()));
    if (layout.roundWithLockAboveKey())
        return with("a lock above a key in round " + std::to_string(layout.roundWithLockAboveKey()));
    // A streak as long as the number of cards still passes: 10 of 10 is fine, 11 of 10 is refused.
    if (streak > cards)
        return with("a minimum streak of " + std::to_string(streak) + " and " + std::to_string(cards) + " table cards");
    return "";
}

} // namespace gameserver
