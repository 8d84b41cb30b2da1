/*
 * Gives command handlers their common tools: it reads and checks the form's parameters, reaches
 * the player's rows, and takes prices and pays rewards. A check that fails throws a Refusal from
 * within the tool, so a handler goes on without testing results.
 */
#include "gameserver/commands/Command.h"

#include "contract/ShownPrice.h"
#include "engine/base/Time.h"
#include "engine/value/Convert.h"
#include "gameserver/Limits.h"

#include <algorithm>
#include <utility>

namespace gameserver {

namespace {

const engine::HttpField *find(const std::vector<engine::HttpField> &fields, std::string_view name) {
    const auto found = std::ranges::find(fields, name, &engine::HttpField::name);
    return found == fields.end() ? nullptr : &*found;
}

[[noreturn]] void refuseForm(std::string_view parameter) {
    throw Refusal("broken form: " + std::string(parameter));
}

} // namespace

// The fields are kept by reference and have to outlive the command. The clock is read once, so
// that all checks of one command see the same second.
Command::Command(const std::vector<engine::HttpField> &fields, const Tables &tables, const Calendar &calendar,
                 EditedLevels &editedLevels, Rows &rows, std::int64_t player)
    : name(find(fields, "c") ? find(fields, "c")->content : ""),
      tables(tables),
      calendar(calendar),
      editedLevels(editedLevels),
      rows(rows),
      player(player),
      now(std::int64_t(engine::Time::utc())),
      _fields(fields) {}

bool Command::has(std::string_view parameter) const {
    return find(_fields, parameter);
}

std::string_view Command::text(std::string_view parameter) const {
    const engine::HttpField *field = find(_fields, parameter);
    if (!field)
        throw MissingParameter(parameter);
    return field->content;
}

engine::Value Command::told(std::string_view parameter) const {
    return has(parameter) ? engine::Value(text(parameter)) : engine::Value();
}

// 2147483648 is refused already. Handlers can add a few such numbers without leaving 64 bits.
std::int64_t Command::number(std::string_view parameter) const {
    const auto number = engine::convert::parseInteger(text(parameter));
    if (!number || !std::in_range<std::int32_t>(*number))
        refuseForm(parameter);
    return *number;
}

std::string_view Command::word(std::string_view parameter) const {
    const std::string_view word = text(parameter);
    const auto isPlain = [](char letter) {
        return (letter >= 'a' && letter <= 'z') || (letter >= 'A' && letter <= 'Z') ||
               std::string_view("0123456789_-. ").find(letter) != std::string_view::npos;
    };
    if (word.empty() || word.size() > limits::wordLength || !std::ranges::all_of(word, isPlain))
        refuseForm(parameter);
    return word;
}

Row &Command::row(std::string_view rowSet, std::string_view key) const {
    require(key.size() <= limits::wordLength, "no such row"); // a refusal would repeat the key, and be kept
    return rows.at({"user", player, std::string(rowSet), std::string(key)});
}

Row &Command::secret(std::string_view rowSet, std::string_view key) const {
    return rows.at({"server", player, std::string(rowSet), std::string(key)});
}

// An unknown id gives a value that isn't a map, and that is what the check looks for.
engine::Value Command::offer(std::string_view table, std::string_view parameter) const {
    const engine::Value row = tables.rows(table)[text(parameter)];
    require(row.isMap(), "no such offer");
    return row;
}

Run Command::running(EventType type) const {
    const auto run = calendar.running(type, now);
    require(run.has_value(), "no such event is running");
    return *run;
}

// The detour through text accepts a number as well as digits in a text. Anything else counts as 0.
std::int64_t Command::setting(std::string_view name) const {
    return engine::convert::parseInteger(engine::convert::toText(tables.setting(name))).value_or(0);
}

void Command::pay(const std::vector<Amount> &reward) const {
    for (const Amount &amount : reward)
        row(amount).add(amount.column, amount.count);
}

// The words must match exactly, so another order of the same amounts also counts as a changed
// offer.
void Command::requireShown(const engine::Value &shown, const std::vector<Amount> &offered) {
    if (!shown.isNone() && shown.text() != inWords(offered))
        throw Refusal("the offer has changed", AnswerCode::PriceHasChanged);
}

// Amounts are taken one after the other, and a later one may still fail. The Refusal then undoes
// the earlier ones. Two amounts from one purse are each measured against what is left.
void Command::charge(const std::vector<Amount> &price) const {
    requireShown(told(ShownPrice::parameter), price);
    for (const Amount &amount : price) {
        Row &purse = row(amount);
        // A negative count would fill the purse instead of emptying it.
        require(amount.count >= 0 && purse.number(amount.column) >= amount.count, "not affordable");
        // A currency that refills begins to count when it stops being full.
        if (const engine::Value type = tables.rows(amount.rowSet)[amount.rowKey];
            type["sync_frequency"].integer() > 0 && purse.number(amount.column) >= type["sync_max"].integer())
            purse.set("sync_last", now);
        // The test above needs the amount from before: with a maximum of 5, going from 5 to 4
        // starts the clock, and going from 4 to 3 leaves it running.
        purse.add(amount.column, -amount.count);
    }
}

} // namespace gameserver
