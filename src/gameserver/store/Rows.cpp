/*
 * Holds rows of the database in memory while they are worked on, and turns what has changed into
 * SQL and into instructions for the client. A row is loaded when first asked for, singly or with
 * its whole set, and from then on the copy in memory is what callers see. Flags on each row carry
 * its state from step to step: `save` and `revert` act on what is unsaved or touched, `tell` on
 * what is news. The limits have to be checked before `save`, which clears the marks that they go
 * by, while `tell` still finds its own afterwards.
 */
#include "gameserver/store/Rows.h"

#include "engine/value/Convert.h"
#include "engine/value/Json.h"
#include "gameserver/Limits.h"
#include "gameserver/people/Avatars.h"
#include "gameserver/rules/Tables.h"
#include "gameserver/store/Database.h"

#include <algorithm>
#include <utility>

namespace gameserver {

using engine::Value;
using engine::ValueList;
using engine::ValueMap;

namespace {

// Numbers stay numbers: the client compares keys as texts, but columns by their kind.
Value plainest(std::string_view text) {
    const auto number = engine::convert::parseInteger(text);
    return number ? Value(*number) : Value(text);
}

} // namespace

// A column that holds text is parsed, and text that is no whole number counts as 0.
std::int64_t Row::number(std::string_view column) const {
    const Value value = _columns[column];
    return value.isText() ? engine::convert::parseInteger(value.text()).value_or(0) : value.integer();
}

std::string Row::text(std::string_view column) const {
    return engine::convert::toText(_columns[column]);
}

// Setting a column brings a removed row back to life. The row counts as unsaved and as news even
// if the value is the same as before.
Row &Row::set(std::string_view column, const Value &value) {
    _columns.set(column, value);
    _exists = _isUnsaved = _isNews = true;
    _isRemoved = false;
    return *this;
}

// The old count has to be read before "hour" is set, or the count of an earlier hour would go on
// in this one. With `now` at 7300 the hour is 2 and a count of 4 becomes 5; at 10800 the hour is 3
// and the count starts again at 1.
std::int64_t Row::countInHour(std::int64_t now) {
    const std::int64_t count = countedInHour(now) + 1;
    set("hour", now / (60 * 60)).set("count", count);
    return count;
}

std::int64_t Row::countedInHour(std::int64_t now) const {
    return number("hour") == now / (60 * 60) ? number("count") : 0;
}

void Rows::createTables(Database &database) {
    // The key's order also serves `readAll`: the rows of one object and id lie side by side, and
    // within them those of one row set.
    database.create("CREATE TABLE IF NOT EXISTS rows (object TEXT, id INTEGER, row_set TEXT, key TEXT, columns TEXT, "
                    "PRIMARY KEY (object, id, row_set, key)) WITHOUT ROWID");
    // A copy of what leaderboards need, so that they read no JSON. Entries are never removed and keep their room.
    database.create("CREATE TABLE IF NOT EXISTS entries (run INTEGER, room INTEGER, entrant INTEGER, score INTEGER, "
                    "PRIMARY KEY (run, room, entrant)) WITHOUT ROWID");
    // This fires for inserts alone, which is enough as long as `save` writes changed rows with
    // INSERT OR REPLACE too; a plain UPDATE would leave the old score in "entries". The key is a
    // text, which the INTEGER column turns into a number.
    database.create(
        "CREATE TRIGGER IF NOT EXISTS copy_entry AFTER INSERT ON rows WHEN new.object = 'run' AND "
        "new.row_set = 'entries' BEGIN INSERT OR REPLACE INTO entries VALUES "
        "(new.id, json_extract(new.columns, '$.room'), new.key, json_extract(new.columns, '$.score')); END");
}

// The reference stays good while more rows are loaded, for each row is allocated on its own. A row
// that the database lacks is kept as well, with its key columns alone and `_exists` false, so that
// asking again costs no query.
Row &Rows::at(RowPlace place) {
    if (const auto known = _byPlace.find(place); known != _byPlace.end()) {
        known->second->_isTouched = true;
        return *known->second;
    }
    Row &row = add(std::move(place));
    read(row);
    return row;
}

// The row stays in memory, since `save` has yet to delete it and `tell` to report it. Its columns
// fall back to those that the key gives.
void Rows::remove(Row &row) {
    row._columns = keyColumns(row._place);
    row._exists = false;
    row._isRemoved = row._isUnsaved = row._isNews = true;
}

// Callers make sure first that the place isn't known yet: a second row there would be in `_rows`,
// but `_byPlace` would still lead to the first.
Row &Rows::add(RowPlace place) {
    Row &row = *_rows.emplace_back(std::make_unique<Row>());
    row._place = std::move(place);
    row._isTouched = true;
    _byPlace.emplace(row._place, &row);
    return row;
}

// This replaces the columns and what is known of the row's existence, but leaves the marks for
// news and removal to the caller.
void Rows::read(Row &row) const {
    const RowPlace &place = row._place;
    auto found = _database.select("SELECT columns FROM rows WHERE object = ? AND id = ? AND row_set = ? AND key = ?",
                                  place.object, place.id, place.rowSet, place.key);
    row._exists = row._isStored = found.next();
    row._columns = row._exists ? decode(place, found.text(0)) : keyColumns(place);
}

// Only the copy in memory is changed here; the stored columns stay as they are until the row is
// saved for some other reason.
ValueMap Rows::decode(const RowPlace &place, std::string_view columns) const {
    ValueMap decoded = engine::json::decode(columns).map();
    // It was set before the server looked at it, or while the tables allowed it.
    if (place.object == "user" && place.rowSet == "users" && !avatars::isHarmless(_tables, decoded["image"].text()))
        decoded.set("image", "0");
    return decoded;
}

// The tables name the parts of a key in order. With the names "type" and "level", the key "a|7"
// gives the text "a" and the number 7. Names beyond the last part get what an empty text gives.
ValueMap Rows::keyColumns(const RowPlace &place) const {
    ValueMap columns;
    std::string_view rest = place.key;
    for (const Value &name : _tables.objects()[place.object][place.rowSet].list()) {
        const std::size_t end = std::min(rest.find('|'), rest.size());
        columns.set(name.text(), plainest(rest.substr(0, end)));
        // After the last part there is no "|" to skip, so the step is cut to what is left; a
        // longer one would be undefined.
        rest.remove_prefix(std::min(end + 1, rest.size()));
    }
    return columns;
}

void Rows::readAll(std::string_view object, std::int64_t id, std::string_view rowSet) {
    // An entry with an empty row set stands for the whole object, and makes reading any single set
    // of it needless.
    if (_whole.contains({std::string(object), id, {}, {}}) ||
        !_whole.insert({std::string(object), id, std::string(rowSet), {}}).second)
        return;
    // No text sorts before the empty one, so ">=" lets every row set through, and both statements
    // take the same three arguments.
    const char *const statement =
        rowSet.empty() ? "SELECT row_set, key, columns FROM rows WHERE object = ? AND id = ? AND row_set >= ?"
                       : "SELECT row_set, key, columns FROM rows WHERE object = ? AND id = ? AND row_set = ?";
    auto found = _database.select(statement, object, id, rowSet);
    while (found.next()) {
        RowPlace place{std::string(object), id, std::string(found.text(0)), std::string(found.text(1))};
        // The row in memory wins, as it may have changes that aren't saved, or be removed.
        if (_byPlace.contains(place))
            continue;
        Row &row = add(std::move(place));
        row._columns = decode(row._place, found.text(2));
        row._exists = row._isStored = true;
    }
}

// Rows that were set but not saved are included, removed ones are not. They come in the order in
// which they were loaded or made, not by key.
std::vector<Row *> Rows::all(std::string_view object, std::int64_t id, std::string_view rowSet) {
    readAll(object, id, rowSet);
    std::vector<Row *> rows;
    for (const auto &row : _rows)
        if (row->_exists && row->_place.object == object && row->_place.id == id &&
            (rowSet.empty() || row->_place.rowSet == rowSet))
            rows.push_back(row.get());
    for (Row *row : rows)
        row->_isTouched = true;
    return rows;
}

// This asks the database and not the rows in memory, so scores that are set but not yet saved are
// missing, as in `sumOfScores`.
std::vector<Score> Rows::scores(std::int64_t run, std::int64_t room) const {
    std::vector<Score> scores;
    auto found = _database.select("SELECT entrant, score FROM entries WHERE run = ? AND room = ?", run, room);
    while (found.next())
        scores.push_back({found.integer(0), found.integer(1)});
    return scores;
}

std::int64_t Rows::sumOfScores(std::int64_t run) const {
    auto found = _database.select("SELECT sum(score) FROM entries WHERE run = ?", run);
    return found.next() ? found.integer(0) : 0;
}

// Marks the rows to be sent again and notes their sets as refreshed, which lets the client drop
// whatever isn't among them. For an alliance, that also opens these sets, except "personal", to
// players who aren't members.
void Rows::refresh(std::string_view object, std::int64_t id, std::string_view rowSet) {
    for (Row *row : all(object, id, rowSet))
        row->_isNews = true;
    if (!rowSet.empty()) {
        _refreshed.insert({std::string(object), id, std::string(rowSet), {}});
        return;
    }
    // In "currencies" the client keeps a row of its own for the running game.
    for (const auto [name, keys] : _tables.objects()[object].map())
        if (name != "currencies")
            _refreshed.insert({std::string(object), id, std::string(name), {}});
}

bool Rows::hasChanges() const {
    return std::ranges::any_of(_rows, [](const auto &row) { return row->_isUnsaved; });
}

bool Rows::areWithinLimits(std::int64_t player) const {
    // The town's letters bring what was earned, also to a player who never opens them.
    const auto isFromTown = [](const Row &row) { return row._place.rowSet == "messages" && row.number("sender") == 0; };
    return std::ranges::all_of(_rows, [&](const auto &row) {
        const RowPlace &place = row->_place;
        // Removed rows pass, so a player whose set is full can still make room.
        if (!row->_isUnsaved || !row->_exists || place.object != "user" || place.id != player || isFromTown(*row))
            return true;
        const bool isBlock = place.rowSet == "friends" && row->text("state") == "Blocked";
        const std::int64_t most = limits::rowsOfRowSet + (isBlock ? limits::rowsForBlocks : 0);
        // The size counts for every changed row, the number of rows only for one that isn't stored
        // yet, as others add none. With 10 friends stored, 4 of them "Asked" or "Blockee", 6 count
        // against the limit.
        return engine::json::encode(row->_columns).size() <= limits::rowSize &&
               (row->_isStored || countStored(place) - countDoneByOthers(place) < most);
    });
}

std::int64_t Rows::countStored(const RowPlace &place) const {
    auto found = _database.select("SELECT count(*) FROM rows WHERE object = ? AND id = ? AND row_set = ?", place.object,
                                  place.id, place.rowSet);
    return found.next() ? found.integer(0) : 0;
}

std::int64_t Rows::countDoneByOthers(const RowPlace &place) const {
    if (place.rowSet != "friends")
        return 0;
    auto found = _database.select("SELECT count(*) FROM rows WHERE object = ? AND id = ? AND row_set = ? AND "
                                  "json_extract(columns, '$.state') IN ('Asked', 'Blockee')",
                                  place.object, place.id, place.rowSet);
    return found.next() ? found.integer(0) : 0;
}

// Finds the key anywhere within the stored ones, with no wildcards: "5" also finds "15" and "5|x".
// Callers that need a whole part have to compare it themselves.
std::vector<std::string> Rows::storedKeys(const RowPlace &place, std::int64_t most) const {
    std::vector<std::string> keys;
    auto found = _database.select("SELECT key FROM rows WHERE object = ? AND id = ? AND row_set = ? AND "
                                  "instr(key, ?) > 0 LIMIT ?",
                                  place.object, place.id, place.rowSet, place.key, most);
    while (found.next())
        keys.emplace_back(found.text(0));
    return keys;
}

void Rows::save() {
    for (const auto &row : _rows) {
        const RowPlace &place = row->_place;
        // What was touched before this point is settled, and a later `revert` passes over it
        // unless it is touched or set again.
        row->_isTouched = false;
        if (!std::exchange(row->_isUnsaved, false))
            continue;
        _hasSaved = true;
        row->_isStored = row->_exists;
        if (row->_exists)
            _database.run("INSERT OR REPLACE INTO rows VALUES (?, ?, ?, ?, ?)", place.object, place.id, place.rowSet,
                          place.key, engine::json::encode(row->_columns));
        else
            _database.run("DELETE FROM rows WHERE object = ? AND id = ? AND row_set = ? AND key = ?", place.object,
                          place.id, place.rowSet, place.key);
    }
}

void Rows::revert() {
    for (const auto &row : _rows) {
        // A caller may still hold a reference from before `save` and set a column through it; then
        // the row is unsaved without being touched.
        if (!row->_isTouched && !row->_isUnsaved)
            continue;
        // Rows that were only looked at are sent too, so that the client gets them as the server
        // has them. Only those with unsaved changes need reading again.
        row->_isNews = true;
        if (std::exchange(row->_isUnsaved, false))
            read(*row);
        // A missing row of a type says "none of that". A missing letter or friend must not arrive as an empty one, nor
        // a row whose removal was saved before.
        row->_isRemoved = !row->_exists && (row->_isRemoved || !row->_columns.has("type"));
    }
}

bool Rows::maySee(std::int64_t player, const Row &row) const {
    const RowPlace &place = row._place;
    if (place.object != "alliance")
        return place.id == player || row._isShown;
    // Membership is taken from the player's own row as it stands in memory. If that wasn't loaded,
    // the player counts as a stranger. Id 0 is ruled out because a player without an alliance has
    // 0 there as well.
    if (const auto user = _byPlace.find({"user", player, "users", ""});
        place.id != 0 && user != _byPlace.end() && user->second->number("alliance") == place.id)
        return true;
    // Passcode and news are for members alone.
    return place.rowSet != "personal" &&
           (row._isShown || _refreshed.contains({place.object, place.id, place.rowSet, {}}));
}

// Nothing is cleared here, so a second call would tell the same again.
void Rows::tell(std::int64_t player, ValueMap &answer) const {
    ValueList instructions, refreshed;
    for (const auto [subject, instruction] : _instructions)
        instructions.add(instruction);
    for (const auto &row : _rows) {
        const RowPlace &place = row->_place;
        // What the client has no row set for is the server's own.
        if (!row->_isNews || !_tables.objects()[place.object].map().has(place.rowSet))
            continue;
        if (!maySee(player, *row))
            continue;
        const ValueMap meta{{"object", place.object},
                            {"object_id", std::to_string(place.id)},
                            {"row_set", place.rowSet},
                            {"key", place.key}};
        // The client drops by itself what a refreshed row set no longer has.
        if (row->_isRemoved && _refreshed.contains({place.object, place.id, place.rowSet, {}}))
            continue;
        // A row that doesn't exist but isn't marked as removed goes out as an update with its key
        // columns alone.
        if (row->_isRemoved)
            instructions.add(ValueMap{{"0", "delete"}, {"meta", meta}});
        else
            instructions.add(ValueMap{{"0", "update"}, {"meta", meta}, {"data", row->_columns}});
    }
    for (const RowPlace &place : _refreshed)
        refreshed.add(ValueList{place.object, std::to_string(place.id), place.rowSet});
    if (!refreshed.empty())
        answer.set("rowSets", refreshed);
    if (!instructions.empty())
        answer.set("ins", instructions);
}

} // namespace gameserver
