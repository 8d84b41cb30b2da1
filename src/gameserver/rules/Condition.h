#pragma once

#include "engine/value/ValueList.h"

#include <cstdint>
#include <functional>
#include <optional>

namespace gameserver {

class Command;

// A condition from a game table, judged as the game judges it:
//
//     Command::require(Condition(offer["req_ml"]).isMet(command), "not offered");
//
// It knows the tokens "cell" (of the player or the club, also "relative"), "time", "timeUnlock" and "expression", each
// with its "req". An empty cell is always met, and of the numbers only 1 and -1 are.
class Condition {
public:
    // Throws std::invalid_argument for what it doesn't understand; Tables finds that when the server starts. The level
    // is that of value functions, and a "timeUnlock" counts from the start.
    explicit Condition(const engine::Value &markup, int level = 1, std::optional<std::int64_t> start = {});

    bool isMet(const Command &command) const;
    // The sum of what its cells hold.
    std::int64_t progress(const Command &command) const;

    // From now on "needs 3 more wins" counts from what the player has at this moment.
    void restart(const Command &command) const { countFromNow(command, true); }
    // The same for what doesn't count from any moment yet, as in a condition that a designer has changed.
    void startMissing(const Command &command) const { countFromNow(command, false); }
    // How much has come since then, and the way back to that: what came after the next restart doesn't count.
    engine::ValueMap gains(const Command &command) const;
    void restartWith(const engine::ValueMap &gains, const Command &command) const;
    // Whether it needs new progress after each restart. A token with a "req" doesn't count: it may not take part.
    bool asksForMore() const;
    bool isEmpty() const { return _tokens.empty(); }

private:
    Condition inner(const engine::Value &markup) const { return Condition(markup, _level, _start); }
    void check(const engine::Value &token) const;
    bool isMet(const engine::Value &token, const Command &command) const;
    void countFromNow(const Command &command, bool again) const;
    // Those of its cells that count from a moment.
    void forEachRelative(const std::function<void(const engine::Value &cell)> &act) const;

    engine::ValueList _tokens;
    bool _isNever;
    int _level;
    std::optional<std::int64_t> _start;
};

} // namespace gameserver
