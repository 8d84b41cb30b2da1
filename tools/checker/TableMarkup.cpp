/*
 * Checks that the row sets, keys and columns named in the game tables, objects.json and
 * newPlayer.json are ones that the data and the code know. Items and markup tokens describe a cell
 * by object, row set, row key and column, and go through the same chain of checks, which stops at
 * the first problem. The chain looks names up in objects.json, in newPlayer.json, in the game
 * tables and among the names in the source code. Problems are texts, empty when nothing is wrong,
 * and are logged with the place where the name stands.
 */
#include "tools/checker/TableMarkup.h"

#include "engine/base/Log.h"
#include "engine/device/Folder.h"
#include "engine/object/reading/JsonFile.h"
#include "engine/value/Convert.h"
#include "gameserver/rules/Tokens.h"
#include "tools/checker/TableTargets.h"

using namespace engine;
using convert::toText;
using gameserver::TableFile;

namespace {

using Names = CheckedTables::Names;

Names keysOf(const ValueMap &map) {
    Names keys;
    for (const auto [key, value] : map)
        keys.emplace(key);
    return keys;
}

std::string problemOfRowSet(const std::string &object, const std::string &rowSet, const CheckedTables &tables) {
    const Names known = keysOf(tables.sources().objects[object].map());
    return known.contains(rowSet)
               ? ""
               : "objects.json has no row set " + rowSet + " for " + object + probably(rowSet, known);
}

// The keys of some row sets are the ids of a game table; those of the statistics stand in newPlayer.json.
std::string problemOfKey(const std::string &object, const std::string &rowSet, const std::string &key,
                         const CheckedTables &tables) {
    // The first key column of the row set decides. If it is "type", the row set is named like a
    // game table and the key must be the id of a row there: key 7 needs row 7.
    if (tables.sources().objects[object][rowSet][0].text() == "type")
        return target::row(rowSet)({key, {}, tables});
    // Of the other row sets only "stats" has its keys checked. Keys elsewhere pass, since nothing
    // here lists them.
    const Names known = keysOf(tables.sources().newPlayer[rowSet].map());
    return rowSet != "stats" || known.contains(key) ? ""
                                                    : "newPlayer.json has no statistic " + key + probably(key, known);
}

std::string problemOfName(const std::string &name, const CheckedTables &tables) {
    return tables.code().has(name) ? "" : "nothing in the game knows the name " + name;
}

// A statistic has only the columns with which it begins.
std::string problemOfColumn(const ValueMap &first, const std::string &rowSet, const std::string &column,
                            const CheckedTables &tables) {
    return rowSet != "stats" || first.has(column)
               ? problemOfName(column, tables)
               : "a statistic has no column " + column + probably(column, keysOf(first));
}

// Of what has "rowSet", "rowKey" and "column": an item, or a token of markup.
std::string problemOf(const Value &cell, const CheckedTables &tables) {
    // A cell that names no object means the player's own data, which objects.json calls "user".
    const std::string object = cell["object"].isNone() ? "user" : toText(cell["object"]);
    const std::string rowSet = toText(cell["rowSet"]), column = toText(cell["column"]);
    // The row set comes first because the later checks look inside it. With a misspelt one they
    // would only add messages that follow from the same mistake.
    if (std::string problem = problemOfRowSet(object, rowSet, tables); !problem.empty())
        return problem;
    if (std::string problem = problemOfKey(object, rowSet, toText(cell["rowKey"]), tables); !problem.empty())
        return problem;
    return problemOfColumn(tables.sources().newPlayer[rowSet][toText(cell["rowKey"])].map(), rowSet, column, tables);
}

// Identifies a cell by its four parts. checkTokens compares these texts to recognise a token that
// repeats an item.
std::string nameOf(const Value &cell) {
    return toText(cell["object"]) + "/" + toText(cell["rowSet"]) + "/" + toText(cell["rowKey"]) + "/" +
           toText(cell["column"]);
}

void complain(const std::string &place, const std::string &column, const std::string &problem) {
    if (!problem.empty())
        log::error(place + ": " + column + ": " + problem);
}

// Also those within other tokens. A mistake in an item is told once, there.
void checkTokens(const Value &markup, const TableFile::Line &line, const std::string &column, const Names &items,
                 const CheckedTables &tables) {
    for (const Value &token : gameserver::tokens::read(markup)) {
        if (token["type"].text() == "cell" && !items.contains(nameOf(token)))
            complain(line.place, column, problemOf(token, tables));
        // A token may hold further markup under "req" and "ml". The recursion ends where reading
        // these gives no tokens.
        checkTokens(token["req"], line, column, items, tables);
        checkTokens(token["ml"], line, column, items, tables);
    }
}

// Both are amounts, so the server takes the one for the other, and the game shows nothing sensible.
std::string problemOfVerb(const std::string &column, const Value &markup) {
    // Only the first token's operator is looked at. A column such as "win_reward" that starts with
    // ">=" is told, and so is "entry_cost" with "+=", while other columns may use either.
    const std::string operation = toText(gameserver::tokens::read(markup)[0]["operator"]);
    if ((column.ends_with("payout") || column.ends_with("_reward") || column.ends_with("_prize")) && operation == ">=")
        return "a reward begins with \"gives\"";
    return column.ends_with("cost") && operation == "+=" ? "a price begins with \"needs\"" : "";
}

} // namespace

void checkMarkup(const Folder &folder, const CheckedTables &tables) {
    // This set must be complete before the tables are walked, because checkTokens leaves out the
    // tokens whose cell is in it.
    Names items;
    gameserver::Mistakes known;
    for (const TableFile::Line &item : TableFile(folder, "", known).read("items")) {
        items.insert(nameOf(item.row));
        complain(item.place, toText(item.row["name"]), problemOf(item.row, tables));
    }
    // Private tables are walked as well, as their cells can hold the same markup.
    for (const auto *all : {&tables.sources().tables, &tables.sources().privateTables})
        for (const auto &[name, lines] : *all)
            for (const TableFile::Line &line : lines)
                for (const auto [column, cell] : line.row)
                    if (cell.text().starts_with("[{") || cell.text().starts_with("[[")) {
                        // The cell's first two characters pass it as markup: a list that starts
                        // with an object or with another list. Other cells are left alone.
                        checkTokens(cell, line, std::string(column), items, tables);
                        // In "settings" the column has the same heading for different settings, so
                        // the row's name tells whether the amount is a price or a reward.
                        const std::string use = name == "settings" ? toText(line.row["name"]) : std::string(column);
                        complain(line.place, std::string(column), problemOfVerb(use, cell));
                    }
}

void checkObjects(const Folder &folder, const CheckedTables &tables) {
    const JsonFile file = JsonFile::read(folder.path("objects.json"));
    for (const auto [object, rowSets] : tables.sources().objects)
        for (const auto [rowSet, keys] : rowSets.map()) {
            // One message at most for a row set: its own name is tried first, then its key columns
            // until one is unknown to the code.
            std::string problem = problemOfName(std::string(rowSet), tables);
            for (const Value &key : keys.list())
                if (problem.empty())
                    problem = problemOfName(toText(key), tables);
            if (!problem.empty())
                file.complain({object, rowSet}, problem);
        }
}

void checkNewPlayer(const Folder &folder, const CheckedTables &tables) {
    const JsonFile file = JsonFile::read(folder.path("newPlayer.json"));
    for (const auto [rowSet, rows] : tables.sources().newPlayer) {
        if (const std::string problem = problemOfRowSet("user", std::string(rowSet), tables); !problem.empty()) {
            file.complain({rowSet}, problem);
            // Without a known row set, its keys and columns can't be judged, so its rows are
            // skipped.
            continue;
        }
        for (const auto [key, row] : rows.map()) {
            if (const std::string problem = problemOfKey("user", std::string(rowSet), std::string(key), tables);
                !problem.empty())
                file.complain({rowSet, key}, problem);
            // Columns are checked even if the key was wrong, since their names are looked up in
            // the code and don't depend on it.
            for (const auto [column, value] : row.map())
                if (const std::string problem = problemOfName(std::string(column), tables); !problem.empty())
                    file.complain({rowSet, key, column}, problem);
        }
    }
}
