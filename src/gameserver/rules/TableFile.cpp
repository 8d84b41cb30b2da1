#include "gameserver/rules/TableFile.h"

#include "engine/value/Convert.h"
#include "engine/value/Json.h"
#include "engine/value/ValueList.h"

#include <sstream>
#include <stdexcept>

namespace gameserver {

using engine::Value;
using engine::ValueList;
using engine::ValueMap;

namespace {

std::vector<std::string_view> split(std::string_view text, std::string_view separator) {
    std::vector<std::string_view> parts;
    for (std::size_t end; (end = text.find(separator)) != text.npos; text.remove_prefix(end + separator.size()))
        parts.push_back(text.substr(0, end));
    parts.push_back(text);
    return parts;
}

// Spreadsheets put a cell with quotes into quotes, and double those inside.
std::string unquoted(std::string_view cell) {
    if (cell.size() < 2 || !cell.starts_with('"') || !cell.ends_with('"'))
        return std::string(cell);
    std::string text;
    for (std::size_t i = 1; i + 1 < cell.size(); ++i) {
        text += cell[i];
        i += cell[i] == '"';
    }
    return text;
}

} // namespace

TableFile::TableFile(const engine::Folder &folder, std::string_view chatAddress)
    : _folder(folder), _chatAddress(chatAddress) {
    ValueMap byName;
    for (const auto [id, item] : read("items.tsv"))
        byName.set(item["name"].text(), item);
    _items = byName;
}

ValueMap TableFile::read(const std::string &file) const {
    const auto text = _folder.read(file);
    if (!text)
        throw std::runtime_error(_folder.path(file) + ": can't be read");
    std::istringstream lines(*text);
    ValueMap rows;
    std::vector<std::string> columns;
    std::string line;
    for (int number = 1; std::getline(lines, line); ++number) {
        if (line.ends_with('\r'))
            line.pop_back();
        if (line.empty() || line.starts_with('#'))
            continue;
        const auto cells = split(line, "\t");
        if (columns.empty()) {
            columns.assign(cells.begin(), cells.end());
            continue;
        }
        const auto fail = [&](const std::string &reason) {
            throw std::runtime_error(_folder.path(file) + ", line " + std::to_string(number) + ": " + reason);
        };
        if (cells.size() > columns.size())
            fail("more cells than columns");
        ValueMap row;
        try {
            for (std::size_t i = 0; i < columns.size(); ++i)
                row.set(columns[i], i < cells.size() ? cell(unquoted(cells[i])) : Value(""));
        } catch (const std::invalid_argument &mistake) {
            fail(mistake.what());
        }
        const std::string id = row.has("id") ? engine::convert::toText(row["id"]) : std::to_string(rows.size() + 1);
        if (rows.has(id))
            fail("the id " + id + " is taken");
        rows.set(id, row);
    }
    return rows;
}

Value TableFile::cell(std::string text) const {
    if (const auto number = engine::convert::parseInteger(text); number && std::to_string(*number) == text)
        return *number;
    const bool isAmount = text.find_first_of("0123456789/") != text.npos;
    if (isAmount && text.starts_with("needs "))
        return tokens(">=", std::string_view(text).substr(6));
    if (isAmount && text.starts_with("gives "))
        return tokens("+=", std::string_view(text).substr(6));
    if (const std::size_t place = text.find("{chat}"); place != text.npos)
        text.replace(place, 6, _chatAddress);
    return text;
}

// "100 gems, 1 wild" as the list of tokens that the game reads. An amount that grows with the number of purchases is a
// value function: "linear/50/25 gems".
Value TableFile::tokens(std::string_view operation, std::string_view amounts) const {
    ValueList tokens;
    for (const std::string_view amount : split(amounts, ", ")) {
        const std::size_t space = std::min(amount.find(' '), amount.size());
        const std::string name(amount.substr(std::min(space + 1, amount.size())));
        const Value item = _items.has(name) ? _items[name] : _items[name + "s"]; // "1 gem"
        if (!item.isMap())
            throw std::invalid_argument("no item is called \"" + name + "\"");
        const std::string_view target = amount.substr(0, space);
        tokens.add(ValueMap{{"type", "cell"},
                            {"rowSet", item["rowSet"]},
                            {"rowKey", engine::convert::toText(item["rowKey"])},
                            {"column", item["column"]},
                            {"operator", operation},
                            {"target", target.find('/') == target.npos
                                           ? Value(target)
                                           : Value(ValueMap{{"type", "func"}, {"func", target}})}});
    }
    return engine::json::encode(tokens);
}

} // namespace gameserver
