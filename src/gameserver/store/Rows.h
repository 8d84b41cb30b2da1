#pragma once

#include "engine/value/ValueList.h"
#include "engine/value/ValueMap.h"

#include <cstdint>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace gameserver {

class Database;
class Tables;

// Where a row stands: in the row set of one object, such as the "currencies" of the "user" 1001.
struct RowPlace {
    std::string object;
    std::int64_t id = 0;
    std::string rowSet;
    std::string key;

    auto operator<=>(const RowPlace &) const = default;
};

// One row of a player, a club or the server's own notes, as a command sees and changes it.
class Row {
public:
    const RowPlace &place() const { return _place; }
    bool exists() const { return _exists; }

    // A missing column reads as 0 and as the empty text.
    std::int64_t number(std::string_view column) const;
    std::string text(std::string_view column) const;
    engine::Value value(std::string_view column) const { return _columns[column]; }
    const engine::ValueMap &columns() const { return _columns; }

    Row &set(std::string_view column, const engine::Value &value);
    Row &add(std::string_view column, std::int64_t amount) { return set(column, number(column) + amount); }
    // Counts what may happen only so often: how many there were in this hour, with this one.
    std::int64_t countInHour(std::int64_t now);
    std::int64_t countedInHour(std::int64_t now) const; // without another one

private:
    friend class Rows;

    RowPlace _place;
    engine::ValueMap _columns;
    bool _exists = false;
    bool _isStored = false;
    bool _isRemoved = false;
    bool _isUnsaved = false;
    bool _isTouched = false; // since the last saving
    bool _isNews = false;    // the client's copy may differ
    bool _isShown = false;   // also to another player
};

// Of a player or a club, in one run of an event.
struct Score {
    std::int64_t entrant = 0;
    std::int64_t points = 0;
};

// All rows that one request has touched. Nothing reaches the database before `save`.
class Rows {
public:
    Rows(Database &database, const Tables &tables) : _database(database), _tables(tables) {}

    // The row may not exist yet; it begins to with the first column that is set.
    Row &at(RowPlace place);
    void remove(Row &row);
    // All rows that an object has, or those of one row set.
    std::vector<Row *> all(std::string_view object, std::int64_t id, std::string_view rowSet = {});

    // How many rows of that row set are saved, and how many of these tell what others did to the player.
    std::int64_t countStored(const RowPlace &place) const;
    std::int64_t countDoneByOthers(const RowPlace &place) const;
    // At most so many keys of the saved rows of that row set, those that contain the place's key.
    std::vector<std::string> storedKeys(const RowPlace &place, std::int64_t most) const;
    // What the saved rows "entries" of the object "run" hold: the scores in one room, and the sum of all rooms.
    std::vector<Score> scores(std::int64_t run, std::int64_t room) const;
    std::int64_t sumOfScores(std::int64_t run) const;

    // The client gets all rows of that player or club, or those of one row set, and drops the others that it has.
    void refresh(std::string_view object, std::int64_t id, std::string_view rowSet = {});
    // The client gets the row of another player or club. Whatever else a command does to those is not for its eyes.
    void show(Row &row) { row._isNews = row._isShown = true; }
    // Any other instruction to the client's data. A later one on the same subject takes its place.
    void instruct(std::string_view subject, const engine::ValueMap &instruction) {
        _instructions.set(subject, instruction);
    }

    bool hasChanges() const; // that aren't saved
    // Whether saving leaves the player with no row that is too large, and with not too many. What others did to the
    // player doesn't count; who adds to the rows of others sees to their limits.
    bool areWithinLimits(std::int64_t player) const;
    // Writes what has changed.
    void save();
    bool hasSaved() const { return _hasSaved; }
    // Forgets what isn't saved, and lets the client know how the rows that were touched since then really are.
    void revert();

    // Puts what the player's client has to hear into the answer.
    void tell(std::int64_t player, engine::ValueMap &answer) const;

    static void createTables(Database &database);

private:
    Row &add(RowPlace place);
    void read(Row &row) const;
    void readAll(std::string_view object, std::int64_t id, std::string_view rowSet);
    engine::ValueMap decode(const RowPlace &place, std::string_view columns) const;
    bool maySee(std::int64_t player, const Row &row) const;
    engine::ValueMap keyColumns(const RowPlace &place) const;

    Database &_database;
    const Tables &_tables;
    engine::ValueMap _instructions;
    std::set<RowPlace> _refreshed; // row sets, without a key
    std::set<RowPlace> _whole;     // the same, or whole objects: all their rows have been read
    bool _hasSaved = false;
    std::vector<std::unique_ptr<Row>> _rows; // in the order in which they were touched
    std::map<RowPlace, Row *> _byPlace;
};

} // namespace gameserver
