/*
 * Turns tab-separated files into rows and back. A read collects the lines of all files of a table,
 * then gives ids, joins the languages, evens out the columns and at last turns prices and rewards
 * in words into JSON tokens. These steps work on the same lines one after another, and the later
 * ones rely on the ids and names of the earlier ones. Mistakes in the content are noted with their
 * place, and reading goes on. The items must be known before words can be read, so the constructor
 * loads them first.
 */
#include "gameserver/rules/TableFile.h"

#include "engine/value/Convert.h"
#include "engine/value/Digest.h"
#include "engine/value/Json.h"
#include "engine/value/TabSeparated.h"
#include "engine/value/ValueList.h"

#include <algorithm>
#include <filesystem>
#include <limits>
#include <map>
#include <set>
#include <stdexcept>

namespace gameserver {

using engine::Value;
using engine::ValueList;
using engine::ValueMap;
using engine::tsv::split;

namespace {

// Ids that the server makes lie from here to the largest 32-bit number, and those that designers give lie below.
constexpr std::int64_t firstMadeId = 1'000'000'000;

// Depends on the name alone, so a row keeps its id wherever it moves.
std::int64_t makeId(std::string_view name) {
    // Twelve hexadecimal digits are 48 bits, which fit into 64 with the sign to spare, so the
    // remainder is never negative. The ids run from 1000000000 to 2147483646. Another formula
    // would give these rows new ids.
    const std::int64_t hash = std::stoll(engine::digest::md5(name).substr(0, 12), nullptr, 16);
    return firstMadeId + hash % (std::numeric_limits<std::int32_t>::max() - firstMadeId);
}

// The column "key" goes before "name" even where its cell is empty, as only its presence is asked
// for.
std::string nameOf(const ValueMap &row) {
    return engine::convert::toText(row[row.has("key") ? "key" : "name"]);
}

bool hasId(const TableFile::Line &line) {
    return !engine::convert::toText(line.row["id"]).empty();
}

// Where rows go by their names, no two may have the same. Takes out the rows that it complains of.
void checkNames(std::vector<TableFile::Line> &lines, Mistakes &mistakes) {
    std::map<std::string, std::string> places; // by name
    std::erase_if(lines, [&](const TableFile::Line &line) {
        const std::string name = nameOf(line.row);
        if (name.empty() && hasId(line))
            return false;
        // The first row with a name keeps it, and later ones are reported with its place and taken
        // out, even if they have an id. An empty name gets this far only in a row without an id.
        const auto [first, isNew] = places.emplace(name, line.place);
        if (name.empty())
            mistakes.add(line.place, "a row without an id needs a key or a name");
        else if (!isNew)
            mistakes.add(line.place, "the name \"" + name + "\" is taken by " + first->second);
        return name.empty() || !isNew;
    });
}

void giveIds(std::vector<TableFile::Line> &lines, Mistakes &mistakes) {
    // Names must differ only if at least one row needs an id made from its name. Doubles have to
    // go before that, since the same name makes the same id and would be reported once more below.
    if (!std::ranges::all_of(lines, hasId))
        checkNames(lines, mistakes);
    // The pointers hold because no line is added or removed during the loop.
    std::map<std::string, const TableFile::Line *> byId;
    for (TableFile::Line &line : lines) {
        // The range is checked only for ids from the file, as made ones lie in it by design. Two
        // names may still hash to the same number, which the check for taken ids below finds.
        if (!hasId(line))
            line.row.set("id", makeId(nameOf(line.row)));
        else if (line.row["id"].isText())
            mistakes.add(line.place, "the id \"" + line.id() + "\" is no whole number");
        else if (line.row["id"].integer() >= firstMadeId)
            mistakes.add(line.place, "ids from " + std::to_string(firstMadeId) + " on are the server's own");
        if (const auto [first, isNew] = byId.emplace(line.id(), &line); !isNew)
            mistakes.add(line.place, "the id " + line.id() + " is taken by " + first->second->place);
    }
}

// The columns "name", "name.de" and "name.es" become one cell, {"en": …, "de": …, "es": …}.
void joinLanguages(ValueMap &row) {
    // Copied first, because the loop below removes columns from the row that it would otherwise be
    // walking through.
    std::vector<std::string> columns;
    for (const auto [column, value] : row)
        columns.emplace_back(column);
    std::map<std::string, ValueMap> joined;
    for (const std::string &column : columns) {
        const std::size_t dot = column.find('.');
        if (dot == column.npos)
            continue;
        const std::string english = column.substr(0, dot);
        // An empty translation isn't joined, so a row with nothing but English keeps its plain
        // text. "Cat" in "name" and "Katze" in "name.de" become {"en": "Cat", "de": "Katze"},
        // which replaces "Cat" only after the loop.
        if (row[column] != Value(""))
            joined.try_emplace(english, ValueMap{{"en", row[english]}})
                .first->second.set(column.substr(dot + 1), row[column]);
        row.remove(column);
    }
    for (const auto &[column, texts] : joined)
        row.set(column, engine::json::encode(texts));
}

// The other way round.
ValueMap splitLanguages(const ValueMap &row) {
    ValueMap cells;
    for (const auto [column, value] : row) {
        const Value texts = value.text().starts_with(R"({"en":)") ? engine::json::decode(value.text()) : Value();
        // The whole value is set first, so a cell that holds no languages stays as it is. For one
        // that does, "en" then overwrites it, and "de" goes to a column with ".de" at its end.
        cells.set(column, value);
        for (const auto [language, text] : texts.map())
            cells.set(std::string(column) + (language == "en" ? "" : "." + std::string(language)), text);
    }
    return cells;
}

std::string lineOf(const std::vector<std::string> &cells) {
    std::string line;
    for (const std::string &cell : cells) {
        // A real line break would end the row in the file, so it is written as a backslash and an
        // n.
        for (const char character : cell)
            line += character == '\n' ? "\\n" : std::string(1, character);
        // Compares addresses and not texts, since an earlier cell may well hold the same text as
        // the last.
        line += &cell == &cells.back() ? '\n' : '\t';
    }
    return line;
}

// Each file needs only the columns that it fills.
void giveAllColumns(std::vector<TableFile::Line> &lines) {
    std::set<std::string> columns;
    for (const TableFile::Line &line : lines)
        for (const auto [column, value] : line.row)
            columns.emplace(column);
    for (TableFile::Line &line : lines)
        for (const std::string &column : columns)
            if (!line.row.has(column))
                line.row.set(column, "");
}

} // namespace

std::string TableFile::Line::id() const {
    return engine::convert::toText(row["id"]);
}

bool TableFile::Line::hasMadeId() const {
    return row["id"].integer() >= firstMadeId;
}

TableFile::TableFile(const engine::Folder &folder, std::string_view chatAddress, Mistakes &mistakes)
    : _folder(folder), _chatAddress(chatAddress), _mistakes(&mistakes) {
    // While this runs, _items is still empty, so a price or reward in words within "items" itself
    // would be reported as naming no item.
    for (const Line &item : read("items"))
        _items.set(item.row["name"].text(), item.row);
}

std::vector<TableFile::Line> TableFile::read(const std::string &table) const {
    std::vector<Line> lines;
    for (const std::string &file : files(table))
        readFile(file, lines);
    giveIds(lines, *_mistakes); // from the English names alone
    for (Line &line : lines)
        joinLanguages(line.row);
    giveAllColumns(lines);
    // Needs the ids from giveIds, because the baseline of a relative amount is named after the
    // row's id.
    for (Line &line : lines)
        readWords(table, line);
    return lines;
}

// The copy takes the items along without reading them again, and adds to the same Mistakes.
TableFile TableFile::in(const engine::Folder &folder) const {
    TableFile reader = *this;
    reader._folder = folder;
    return reader;
}

std::string TableFile::write(const std::vector<ValueMap> &rows, const ValueMap &model) {
    std::vector<ValueMap> written;
    std::vector<std::string> columns;
    for (const auto [column, value] : splitLanguages(model))
        columns.emplace_back(column);
    for (const ValueMap &row : rows) {
        auto place = columns.begin(); // a column that only this row has goes behind its neighbour
        for (const auto [column, value] : written.emplace_back(splitLanguages(row))) {
            const auto known = std::ranges::find(columns, column);
            // With the columns id, name and cost, a row of id, name, name.de and cost puts name.de
            // between name and cost. Inserting may move the vector's storage, so the place is
            // always taken anew, from the insertion or the search.
            place = std::next(known == columns.end() ? columns.emplace(place, column) : known);
        }
    }
    std::string text = lineOf(columns);
    for (const ValueMap &row : written) {
        std::vector<std::string> cells;
        for (const std::string &column : columns)
            cells.push_back(engine::convert::toText(row[column]));
        text += lineOf(cells);
    }
    return text;
}

std::vector<std::string> TableFile::files(const std::string &table) const {
    std::vector<std::string> files;
    // Filled in when the folder can't be opened, where the iterator would otherwise throw.
    std::error_code noFolder;
    for (const auto &entry : std::filesystem::directory_iterator(_folder.path(table), noFolder))
        if (entry.path().extension() == ".tsv")
            files.push_back(table + "/" + entry.path().filename().string());
    // A directory is listed in no particular order, and the order of the files decides which of
    // two equal names or ids counts as taken.
    std::ranges::sort(files);
    // Without a folder the single file is listed even if it doesn't exist, so that readFile
    // reports it. Beside a folder it may be absent.
    if (noFolder || std::filesystem::exists(_folder.path(table + ".tsv")))
        files.insert(files.begin(), table + ".tsv");
    return files;
}

void TableFile::readFile(const std::string &file, std::vector<Line> &lines) const {
    const std::string path = _folder.path(file);
    const auto content = _folder.read(file);
    if (!content)
        return _mistakes->add(path, "can't be read");
    std::vector<std::string> columns;
    for (const auto &[number, cells] : engine::tsv::read(*content)) {
        if (columns.empty()) {
            columns = cells;
            // The search ends at the column itself, so only the second of two equal names is
            // reported.
            for (auto column = columns.begin(); column != columns.end(); ++column)
                if (!column->empty() && std::find(columns.begin(), column, *column) != column)
                    _mistakes->add(path + ":" + std::to_string(number), "the column " + *column + " stands here twice");
            continue;
        }
        Line &line = lines.emplace_back(Line{{}, path + ":" + std::to_string(number)});
        if (cells.size() > columns.size())
            _mistakes->add(line.place, "more cells than columns");
        // Cells missing at the end of a line read as empty, and those beyond the last column are
        // left out.
        for (std::size_t i = 0; i < columns.size(); ++i)
            line.row.set(columns[i], i < cells.size() ? cell(cells[i]) : Value(""));
    }
}

void TableFile::readWords(const std::string &table, Line &line) const {
    ValueMap row;
    for (const auto [column, value] : line.row) {
        const std::string_view text = value.text();
        const bool isPrice = text.starts_with("needs ");
        // Words without a digit or a slash are no amounts, so a sentence such as "gives you luck"
        // stays text.
        if (!(isPrice || text.starts_with("gives ")) || text.find_first_of("0123456789/") == text.npos) {
            row.set(column, value);
            continue;
        }
        try {
            // Row 12 of "tables/missions" is "missions_12". Without a slash, npos + 1 wraps round
            // to 0 and the whole name is kept.
            const std::string owner = table.substr(table.rfind('/') + 1) + "_" + line.id();
            row.set(column, tokens(isPrice ? ">=" : "+=", text.substr(6), owner));
        } catch (const std::invalid_argument &mistake) {
            _mistakes->add(line.place, std::string(column) + ": " + mistake.what());
            // Leaves a list without tokens in place of words that couldn't be read.
            row.set(column, "[]");
        }
    }
    // Replaced only now, as the loop walks through the old row.
    line.row = row;
}

Value TableFile::cell(std::string text) const {
    // A number must read back just as it was written: "42" becomes one, while "007" stays text and
    // keeps its zeros.
    if (const auto number = engine::convert::parseInteger(text); number && std::to_string(*number) == text)
        return *number;
    if (const std::size_t place = text.find("{chat}"); place != text.npos)
        text.replace(place, 6, _chatAddress);
    return text;
}

// "100 gems, 1 wild" as the list of tokens that the game reads. An amount that grows with the number of purchases is a
// value function: "linear/50/25 gems". "3 more wins" counts from a baseline, which is named after its owner.
Value TableFile::tokens(std::string_view operation, std::string_view amounts, const std::string &owner) const {
    constexpr std::string_view more = "more ";
    ValueList tokens;
    for (const std::string_view amount : split(amounts, ", ")) {
        const std::string_view target = amount.substr(0, amount.find(' '));
        // In "100" no space follows, and substr(4) would throw std::out_of_range, which readWords
        // doesn't catch. So the words are empty instead, and the item is reported as unknown.
        const std::string_view words = amount.substr(std::min(target.size() + 1, amount.size()));
        const std::string name(words.substr(words.starts_with(more) ? more.size() : 0));
        const Value item = _items.has(name) ? _items[name] : _items[name + "s"]; // "1 gem"
        if (!item.isMap())
            throw std::invalid_argument("no item is called \"" + name + "\"; items.tsv lists them all");
        ValueMap token{
            {"type", "cell"},           {"rowSet", item["rowSet"]}, {"rowKey", engine::convert::toText(item["rowKey"])},
            {"column", item["column"]}, {"operator", operation},    {"target", target}};
        if (target.find('/') != target.npos)
            token.set("target", ValueMap{{"type", "func"}, {"func", target}});
        // "3 more wins" in row 12 of the missions gets the baseline "missions_12_wins" if the item
        // is named "wins", so rows don't share one.
        if (words.starts_with(more))
            token.set("relative", owner + "_" + item["name"].text());
        tokens.add(token);
    }
    return engine::json::encode(tokens);
}

} // namespace gameserver
