#include "tools/stage/checks/Audit.h"

#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "engine/value/Convert.h"
#include "engine/value/Json.h"
#include "tools/stage/Words.h"
#include "tools/stage/town/Books.h"

#include <algorithm>
#include <set>

using namespace engine;

namespace stage {

namespace {

// The client reads a column that isn't there as 0 and as the empty text.
std::string textOf(const Value &cell) {
    const std::string text = cell.isList() || cell.isMap() ? json::encode(cell) : convert::toText(cell);
    return text == "0" ? "" : text;
}

ValueMap rowsOfGame(std::string_view rowSet) {
    const auto rows = Game::Me()->getRowSet(rowSet);
    return rows ? rows->nativeData() : ValueMap();
}

// The key stands in the columns too, and the game makes a row of nothing else when it looks for one that is missing.
void compare(const std::string &place, const ValueMap &held, const ValueMap &shown, const ValueList &keyColumns,
             std::vector<std::string> &differences) {
    std::set<std::string> columns;
    for (const ValueMap &row : {held, shown})
        for (const auto [column, cell] : row)
            columns.emplace(column);
    for (const Value &key : keyColumns)
        columns.erase(std::string(key.text()));
    for (const std::string &column : columns)
        if (const std::string truth = textOf(held[column]), belief = textOf(shown[column]); truth != belief)
            differences.push_back(place + " " + column + " is \"" + truth + "\" for the server and \"" + belief +
                                  "\" for the game");
}

} // namespace

std::vector<std::string> disagreements(Books &books) {
    if (!Game::Me())
        throw Failure("nobody has signed in");
    std::vector<std::string> differences;
    for (const auto [rowSet, held] : books.rows("user")) {
        const ValueMap shown = rowsOfGame(rowSet);
        std::set<std::string> keys;
        for (const ValueMap &rows : {held.map(), shown})
            for (const auto [key, columns] : rows)
                keys.emplace(key);
        if (rowSet == "currencies")
            keys.erase("0"); // the game's own: the coins of the running round
        for (const std::string &key : keys)
            compare(std::string(rowSet) + (key.empty() ? "" : " " + key), held[key].map(), shown[key].map(),
                    books.keyColumns(rowSet), differences);
    }
    return differences;
}

} // namespace stage
