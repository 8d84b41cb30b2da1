/*
 * Judges token lists against the rows of a player or club and the time of the command. The
 * constructor checks each token, nested ones included, so that the judging methods can rely on
 * known types and operators. Nested markup becomes a Condition of its own, with the same level and
 * start where it goes through inner(). Relative cells count from a baseline kept in a row, which
 * has to be written by restart or startMissing before gains mean anything.
 */
#include "gameserver/rules/Condition.h"

#include "engine/value/Convert.h"
#include "gameserver/commands/Command.h"
#include "gameserver/rules/Tokens.h"

#include <algorithm>

namespace gameserver {

using engine::Value;
using engine::convert::toInt64;
using engine::convert::toText;

namespace {

// Nothing when the token's operator is no comparison.
std::optional<bool> compare(std::int64_t left, const Value &token, std::int64_t right) {
    const std::string operation = token["operator"].text();
    if (operation == ">=")
        return left >= right;
    if (operation == ">")
        return left > right;
    if (operation == "<=")
        return left <= right;
    if (operation == "<")
        return left < right;
    if (operation == "=")
        return left == right;
    return {};
}

// A row of the player, or of the player's club when the token says so.
Row &rowOf(const Value &token, const std::string &rowSet, const std::string &key, const Command &command) {
    // The key holds the club's number in place of the player, so all members of a club share this
    // row.
    if (token["object"].text() == "alliance")
        return command.rows.at({"alliance", command.user().number("alliance"), rowSet, key});
    return command.row(rowSet, key);
}

// A column that the row lacks is read from its game table.
std::int64_t held(const Value &cell, const Command &command) {
    // The table's value is only read, not written into the player's row, so a later change of the
    // table still shows.
    const std::string rowSet = cell["rowSet"].text(), key = toText(cell["rowKey"]), column = cell["column"].text();
    const Row &row = rowOf(cell, rowSet, key, command);
    return row.value(column).isNone() ? command.tables.rows(rowSet)[key][column].integer() : row.number(column);
}

bool isRelative(const Value &token) {
    return token["type"].text() == "cell" && !token["relative"].isNone();
}

// What a cell is compared with may be a moment: {"type":"time","offset":-86400} is a day ago.
bool isMoment(const Value &target) {
    return target["type"].text() == "time";
}

// The text in "relative" is the key, so cells of the same owner with the same text share one
// baseline. For a club's cell it is the club's row, and a restart by one member moves it for all
// of them.
Row &baseline(const Value &cell, const Command &command) {
    return rowOf(cell, "marrowen_ml_relative", toText(cell["relative"]), command);
}

} // namespace

Condition::Condition(const Value &markup, int level, std::optional<std::int64_t> start)
    : _tokens(tokens::readChecked(markup)),
      _isNever(markup.isNumber() && markup.integer() != 1 && markup.integer() != -1),
      _level(level),
      _start(start) {
    for (const Value &token : _tokens)
        check(token);
}

// Tries everything that isMet will need without a command. Comparing 0 with 0 tells whether the
// operator is known, whatever the result.
void Condition::check(const Value &token) const {
    const std::string type = token["type"].text(), operation = token["operator"].text();
    const auto requireOperator = [&](bool isKnown) {
        if (!isKnown)
            tokens::notUnderstood("operator", operation);
    };
    const auto requireNumbers = [&](std::initializer_list<std::string_view> keys) {
        for (const std::string_view key : keys)
            if (!engine::convert::parseNumber(toText(token[key])))
                tokens::notUnderstood("time", token);
    };
    // Building the nested condition is the check: its constructor throws for what it doesn't
    // understand.
    inner(token["req"]);
    if (type == "cell") {
        tokens::checkCell(token);
        // A moment has an offset in place of an amount, so the check for amounts doesn't apply to
        // it.
        if (!isMoment(token["target"]))
            tokens::checkTarget(token);
        requireOperator(compare(0, token, 0).has_value());
    } else if (type == "expression") {
        requireOperator(operation == "or");
        inner(token["ml"]);
    } else if (type == "time" && operation != "between") {
        tokens::checkTarget(token);
        // The current time can't be compared by "=", which would hold for a single second.
        requireOperator(operation != "=" && compare(0, token, 0).has_value());
    } else if (type == "time") {
        requireNumbers({"start_time", "end_time"});
    } else if (type == "timeUnlock") {
        requireNumbers({"time"});
    } else {
        tokens::notUnderstood("type", type);
    }
}

// All tokens have to be met, so a list without any is met, unless the markup was a number that
// stands for never.
bool Condition::isMet(const Command &command) const {
    return !_isNever && std::ranges::all_of(_tokens, [&](const Value &token) { return isMet(token, command); });
}

bool Condition::isMet(const Value &token, const Command &command) const {
    // A token takes part only while its own requirement is met.
    if (token["req"].isList() && !Condition(token["req"]).isMet(command))
        return true;
    const std::string type = token["type"].text();
    // One way is enough, and each is judged as a full condition. Without any way the expression
    // isn't met.
    if (type == "expression")
        return std::ranges::any_of(token["ml"].list(), [&](const Value &way) { return inner(way).isMet(command); });
    // Without a start it stays locked. With a start of 1000 and a time of 600 it is met from 1600
    // on.
    if (type == "timeUnlock")
        return _start && command.now - *_start >= toInt64(token["time"]);
    // Both ends are excluded: at the very start or end it isn't met.
    if (type == "time" && token["operator"].text() == "between")
        return toInt64(token["start_time"]) < command.now && command.now < toInt64(token["end_time"]);
    if (type == "cell" && isMoment(token["target"]))
        return *compare(held(token, command), token, command.now + toInt64(token["target"]["offset"]));
    // With a baseline of 12 and a target of 3, "needs 3 more wins" is compared with 15. The
    // comparison always has a result here, since the constructor has refused unknown operators.
    const std::int64_t from = isRelative(token) ? baseline(token, command).number("value") : 0;
    return *compare(type == "time" ? command.now : held(token, command), token, from + tokens::target(token, _level));
}

// Cells count in full, relative ones too, and whether their "req" is met plays no part. Tokens of
// time have no "ml" and add nothing.
std::int64_t Condition::progress(const Command &command) const {
    std::int64_t sum = 0;
    for (const Value &token : _tokens)
        sum += token["type"].text() == "cell" ? held(token, command) : inner(token["ml"]).progress(command);
    return sum;
}

// Goes down into expressions but not into a "req". A nested cell belongs to a temporary condition,
// so act must not keep a reference to it.
void Condition::forEachRelative(const std::function<void(const Value &cell)> &act) const {
    for (const Value &token : _tokens)
        if (isRelative(token))
            act(token);
        else
            inner(token["ml"]).forEachRelative(act);
}

void Condition::countFromNow(const Command &command, bool again) const {
    forEachRelative([&](const Value &cell) {
        // Unless it starts again, a baseline that exists stays as it is, and so does the progress
        // made since.
        if (Row &from = baseline(cell, command); again || !from.exists())
            from.set("value", held(cell, command));
    });
}

engine::ValueMap Condition::gains(const Command &command) const {
    engine::ValueMap gains;
    forEachRelative([&](const Value &cell) {
        gains.set(toText(cell["relative"]), held(cell, command) - baseline(cell, command).number("value"));
    });
    return gains;
}

// Sets the baseline back by the old gain. If 8 had been gained and the player now holds 25, the
// baseline becomes 17 and the gain is 8 again, whatever came in between.
void Condition::restartWith(const engine::ValueMap &gains, const Command &command) const {
    forEachRelative([&](const Value &cell) {
        baseline(cell, command).set("value", held(cell, command) - gains[toText(cell["relative"])].integer());
    });
}

// One asking token is enough, since all must be met, but in an expression each way has to ask, or
// the player could take the one that doesn't. A relative cell asks when no gain at all fails it: 0
// >= 3 does, 0 >= 0 doesn't.
bool Condition::asksForMore() const {
    return std::ranges::any_of(_tokens, [&](const Value &token) {
        if (!inner(token["req"]).isEmpty())
            return false;
        const auto doesAsk = [&](const Value &way) { return inner(way).asksForMore(); };
        if (token["type"].text() == "expression")
            return std::ranges::all_of(token["ml"].list(), doesAsk);
        return isRelative(token) && !*compare(0, token, tokens::target(token, _level));
    });
}

} // namespace gameserver
