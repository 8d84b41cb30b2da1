#pragma once

#include "contract/AnswerCode.h"
#include "engine/net/HttpMessage.h"
#include "gameserver/rules/Amount.h"
#include "gameserver/rules/Tables.h"
#include "gameserver/store/Rows.h"
#include "gameserver/town/Calendar.h"

#include <stdexcept>
#include <string>
#include <string_view>

namespace gameserver {

class EditedLevels;

constexpr std::int64_t secondsOfDay = 24 * 60 * 60;

// Why a command isn't done. The client gets the code, and the true rows back.
class Refusal : public std::runtime_error {
public:
    explicit Refusal(const std::string &reason, int code = AnswerCode::Refused)
        : std::runtime_error(reason), code(code) {}

    const int code;
};

// The form lacks a parameter that the handler reads.
class MissingParameter : public Refusal {
public:
    explicit MissingParameter(std::string_view name) : Refusal("broken form: " + std::string(name)) {}
};

// The player asks for a prize that isn't there any more. The game learns with it what has become of all the player's
// belongings: another device may have taken the prize.
class ClaimedAlready : public Refusal {
public:
    explicit ClaimedAlready(const std::string &reason, int code = AnswerCode::Claimed) : Refusal(reason, code) {}
};

// One command of one player: what was asked, the rows that it changes and the answer. Whatever a handler does to rows
// is kept and sent to the client as a whole, or not at all when it throws a Refusal.
class Command {
public:
    Command(const std::vector<engine::HttpField> &fields, const Tables &tables, const Calendar &calendar,
            EditedLevels &editedLevels, Rows &rows, std::int64_t player);

    const std::string name;
    const Tables &tables;
    const Calendar &calendar;
    EditedLevels &editedLevels;
    Rows &rows;
    const std::int64_t player; // 0 before the sign-in
    const std::int64_t now;    // seconds since 1970

    // A form that lacks the parameter, or has no whole number of 32 bits where one belongs, is refused.
    bool has(std::string_view parameter) const;
    engine::Value told(std::string_view parameter) const; // none without it
    std::string_view text(std::string_view parameter) const;
    std::int64_t number(std::string_view parameter) const;
    // A short name that the client chooses, of letters, digits and "_-. ": fit to be a key or a column.
    std::string_view word(std::string_view parameter) const;

    // The player's own rows, and what only the server knows of the player.
    Row &row(std::string_view rowSet, std::string_view key = {}) const;
    Row &user() const { return row("users"); }
    Row &personal() const { return row("personal"); }
    Row &row(Currency currency) const { return row("currencies", keyOf(currency)); }
    Row &row(PowerupId powerUp) const { return row("power_ups", keyOf(powerUp)); }
    Row &secret(std::string_view rowSet, std::string_view key = {}) const;

    // The row of a game table whose id stands in that parameter. Refuses when there is none.
    engine::Value offer(std::string_view table, std::string_view parameter) const;
    // The run of that type of event that is on now. Refuses when there is none.
    Run running(EventType type) const;
    // A whole number from the table "settings".
    std::int64_t setting(std::string_view name) const;

    void answer(std::string_view key, const engine::Value &value) { _answer.set(key, value); }
    const engine::ValueMap &answers() const { return _answer; }

    static void require(bool condition, const char *reason) {
        if (!condition)
            throw Refusal(reason);
    }

    // For what the game only asks for while its rows say that it waits there.
    static void requireUnclaimed(bool condition, const char *reason = "claimed already") {
        if (!condition)
            throw ClaimedAlready(reason);
    }

    // Refuses an offer that the player has seen on other terms, told in the words of a ShownPrice. None is an older
    // game's.
    static void requireShown(const engine::Value &shown, const std::vector<Amount> &offered);

    Row &row(const Amount &amount) const { return row(amount.rowSet, amount.rowKey); }
    void pay(const std::vector<Amount> &reward) const;
    // Refuses when the player hasn't got all of it, or has seen another price. So a purchase charges all at once.
    void charge(const std::vector<Amount> &price) const;

private:
    const std::vector<engine::HttpField> &_fields;
    engine::ValueMap _answer;
};

} // namespace gameserver
