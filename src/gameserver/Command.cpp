#include "gameserver/Command.h"

#include "engine/base/Time.h"
#include "engine/value/Convert.h"

namespace gameserver {

namespace {

std::string_view find(const std::vector<engine::HttpField> &fields, std::string_view name) {
    for (const engine::HttpField &field : fields)
        if (field.name == name)
            return field.content;
    return {};
}

} // namespace

Command::Command(const std::vector<engine::HttpField> &fields, const Tables &tables, Rows &rows, std::int64_t player)
    : name(find(fields, "c")),
      tables(tables),
      rows(rows),
      player(player),
      now(std::int64_t(engine::Time::utc())),
      _fields(fields) {}

std::string_view Command::text(std::string_view parameter) const {
    return find(_fields, parameter);
}

std::int64_t Command::number(std::string_view parameter) const {
    return engine::convert::parseInteger(text(parameter)).value_or(0);
}

Row &Command::row(std::string_view rowSet, std::string_view key) const {
    return rows.at({"user", player, std::string(rowSet), std::string(key)});
}

Row &Command::secret(std::string_view rowSet, std::string_view key) const {
    return rows.at({"server", player, std::string(rowSet), std::string(key)});
}

std::int64_t Command::setting(std::string_view name) const {
    return engine::convert::parseInteger(engine::convert::toText(tables.setting(name))).value_or(0);
}

void Command::pay(const std::vector<Amount> &reward) const {
    for (const Amount &amount : reward)
        row(amount).add(amount.column, amount.count);
}

void Command::charge(const std::vector<Amount> &price) const {
    for (const Amount &amount : price) {
        Row &purse = row(amount);
        require(amount.count >= 0 && purse.number(amount.column) >= amount.count, "not affordable");
        purse.add(amount.column, -amount.count);
    }
}

} // namespace gameserver
