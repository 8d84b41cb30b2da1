#pragma once

#include "data/rows/Filtered.h"
#include "data/rows/MarrowenRow.h"
#include "engine/value/ValueList.h"

#include <iterator>
#include <unordered_map>
#include <vector>

// The rows of one data object under one name, such as a player's "currencies", by key and in the order of adding.
class MarrowenRowSet : public std::enable_shared_from_this<MarrowenRowSet> {
public:
    enum Operator { Equals, NotEquals, GreaterThan, LessThan, GreaterThanOrEquals, LessThanOrEquals, In, NotIn };

    using Row = std::shared_ptr<MarrowenRow>;
    using KeyParts = std::vector<engine::Value>;

    // A loop's place in the rows as they were when it began, so that it may create and delete rows.
    class Walk {
    public:
        explicit Walk(std::vector<Row> rows) : _rows(std::move(rows)) {}
        const Row &operator*() const { return _rows[_place]; }
        void operator++() { ++_place; }
        bool operator==(std::default_sentinel_t) const { return _place == _rows.size(); }

    private:
        std::vector<Row> _rows;
        std::size_t _place = 0;
    };

    MarrowenRowSet(MarrowenObject &object, std::string name);

    // "a|b" of the parts "a" and "b"; trailing empty parts vanish.
    static std::string toKey(const KeyParts &parts);
    Row get(const KeyParts &parts) const; // none when absent
    Row operator[](const KeyParts &parts) const { return get(parts); }
    Row find(const std::string &key) const;
    Row getOrCreate(const KeyParts &parts);
    Row create(engine::ValueMap initialData, const KeyParts &parts);

    // Instructions of the server.
    void update(const engine::ValueMap &meta, engine::ValueMap data);
    void remove(const engine::ValueMap &meta);
    void remove(const Row &row);
    // Empties the set without delete events.
    void reset();

    std::size_t count() const { return _rows.size(); }
    Row first() const { return _rows.empty() ? nullptr : _rows.front(); }
    const std::string &name() const { return _name; }
    MarrowenObject &marrowenObject() const { return _marrowenObject; }
    engine::ValueMap nativeData() const; // the rows' live columns by key
    // A list of the caller's own: later changes of the set don't reach it.
    std::vector<Row> rows() const { return _rows; }
    std::vector<Row> toList() const { return rows(); }
    Walk begin() const { return Walk(_rows); }
    std::default_sentinel_t end() const { return {}; }
    // A T for each row, constructed from it.
    template <class T> std::vector<T> wrap() const { return std::vector<T>(_rows.begin(), _rows.end()); }
    // What the rows themselves hold in that column, without their fallbacks.
    engine::ValueList list(std::string_view columnName) const;

    // A new set of the same rows. An operator text that doesn't exist matches none.
    Filtered<MarrowenRowSet> where(std::string_view column, std::string_view operatorText,
                                   const engine::Value &value) const;
    Filtered<MarrowenRowSet> where(std::string_view column, Operator operation, const engine::Value &value) const;
    static bool test(const engine::Value &rowValue, Operator operation, const engine::Value &filterValue);
    static bool test(const engine::Value &rowValue, std::string_view operatorText, const engine::Value &filterValue);
    static std::optional<Operator> parseOperator(std::string_view text);

    std::vector<Row> sort(std::string_view column, bool desc = false) const;
    int distinct(std::string_view column) const;
    float max(std::string_view column) const;
    float sum(std::string_view column) const;
    Row next(const Row &current, std::string_view sortColumn) const;
    Row prev(const Row &current, std::string_view sortColumn) const;

    engine::Event<Row> onBeforeUpdate; // none for a row that is new
    engine::Event<Row> onUpdate;
    engine::Event<std::shared_ptr<MarrowenRowSet>> onBeforeAdd;
    engine::Event<Row> onAdd;
    engine::Event<Row> onBeforeDelete;
    engine::Event<Row> onDelete;
    // Once in the frame after any number of changes.
    engine::Event<> OnFrameAfterChange;

    // What this device owns lives in files, one for each row set. Row sets of the server do nothing here.
    void deviceAuthorityBecomeDirty();
    void deviceAuthorityWrite();
    void deviceAuthorityRead();
    // Below the folder of the player's files.
    static std::string DeviceAuthorityInternalFileName(const std::string &objectType, const std::string &objectId,
                                                       const std::string &rowSet);
    std::string deviceAuthorityInternalFileName() const;

private:
    friend class MarrowenRow;
    friend class MarrowenObject;

    void put(const std::string &key, engine::ValueMap data);
    void store(const std::string &key, const Row &row);
    void drop(const Row &row);
    // Rows from stored data, without events: more of them, or others in place of all.
    void fill(const engine::ValueMap &rows);
    void replace(const engine::ValueMap &rows);
    void raise(const engine::Event<Row> &event, const Row &row);
    void scheduleFrameAfterChange();

    MarrowenObject &_marrowenObject;
    std::string _name;
    std::vector<Row> _rows;
    std::unordered_map<std::string, Row> _byKey;
    bool _frameAfter = false;
    bool _deviceAuthorityDirty = false; // waits in the authority's writer
};
