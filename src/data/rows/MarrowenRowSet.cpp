/*
 * Holds the rows of one named table of an object, in their order in `_rows` and by key in
 * `_byKey`; the two must change together. Game code enters through `create` and the server through
 * `update`, and both end in `put`, which raises the events round the change. Stored data enters
 * through `fill`, which raises none. Queries such as `where` and `sort` leave the set as it is and
 * return new collections of the same row objects. On the device a dirty set is handed to the
 * authority's writer, and `deviceAuthorityWrite` saves all its rows to one file.
 */
#include "data/rows/MarrowenRowSet.h"

#include "core/config/Config.h"
#include "core/config/Settings.h"
#include "data/rows/Adjacent.h"
#include "data/rows/DeviceFile.h"
#include "data/rows/MarrowenAuthority.h"
#include "data/rows/MarrowenWrite.h"
#include "data/rows/Reading.h"
#include "engine/object/Waiting.h"
#include "engine/value/Convert.h"
#include "engine/value/Enum.h"
#include "engine/value/ValueList.h"
#include "platform/signin/AuthenticationFacebook.h"

#include <unordered_set>

using namespace engine;

namespace {

// In the order of `Operator`, because `parseOperator` turns the position of a text into the
// operator.
constexpr std::array<std::string_view, 8> operatorTexts = {"=", "!=", ">", "<", ">=", "<=", "in", "notin"};

// The row's value as the kind of value that it is compared with; nothing when it can't be one.
std::optional<Value> convertedTo(Value::Kind kind, const Value &value) {
    switch (kind) {
    case Value::Kind::Int:
    case Value::Kind::Long:
        if (const auto number = reading::wholeNumber(value))
            return *number;
        return {};
    case Value::Kind::Float:
    case Value::Kind::Double:
        // For a float filter the row's number is rounded to float as well. Otherwise 0.1 kept as a
        // double would never equal 0.1 kept as a float.
        if (const auto number = reading::number(value))
            return kind == Value::Kind::Float ? double(float(*number)) : *number;
        return {};
    case Value::Kind::Bool:
        if (const auto flag = reading::flag(value))
            return *flag;
        return {};
    case Value::Kind::Text:
        return convert::toText(value);
    default:
        // Other kinds must match exactly, and a filter of none matches nothing, not even with
        // `NotEquals`.
        return value.kind() == kind && kind != Value::Kind::None ? std::optional(value) : std::nullopt;
    }
}

template <class Number> bool compare(Number left, MarrowenRowSet::Operator operation, Number right) {
    switch (operation) {
    case MarrowenRowSet::GreaterThan:
        return left > right;
    case MarrowenRowSet::LessThan:
        return left < right;
    case MarrowenRowSet::GreaterThanOrEquals:
        return left >= right;
    case MarrowenRowSet::LessThanOrEquals:
        return left <= right;
    default:
        return false;
    }
}

} // namespace

MarrowenRowSet::MarrowenRowSet(MarrowenObject &object, std::string name)
    : _marrowenObject(object), _name(std::move(name)) {}

std::string MarrowenRowSet::toKey(const KeyParts &parts) {
    // A single part is kept as it is, even if it ends in a bar; only joined keys are trimmed.
    if (parts.size() == 1)
        return convert::toText(parts[0]);
    std::string key;
    for (const Value &part : parts)
        key += convert::toText(part) + '|';
    // Takes off the last bar and those of empty parts before it: "3", "" and "" make "3|||" and
    // then "3", while "" and "5" make "|5". If all parts are empty, npos + 1 is 0 and the key
    // becomes empty.
    key.erase(key.find_last_not_of('|') + 1);
    return key;
}

MarrowenRowSet::Row MarrowenRowSet::get(const KeyParts &parts) const {
    return find(toKey(parts));
}

MarrowenRowSet::Row MarrowenRowSet::getOrCreate(const KeyParts &parts) {
    if (const Row row = get(parts))
        return row;
    return create({}, parts);
}

MarrowenRowSet::Row MarrowenRowSet::create(ValueMap initialData, const KeyParts &parts) {
    const std::string key = toKey(parts);
    std::size_t start = 0;
    // Splits the key back into its columns, overwriting what the initial data has for them. With
    // "3|5" and three key columns, the first gets "3" and `start` moves to 2, the second gets "5"
    // and `start` stops at the size, 3, and the third gets "". The limits keep `substr` from
    // starting behind the end, which would throw.
    for (const std::string &column : _marrowenObject.authority().getKeys(_marrowenObject.type(), _name)) {
        // Empty parts at the end of a key have vanished.
        const std::size_t end = std::min(key.find('|', start), key.size());
        initialData.set(column, std::string_view(key).substr(start, end - start));
        start = std::min(end + 1, key.size());
    }
    put(key, std::move(initialData));
    // Looked up again because handlers run inside `put`: if one removed the row, the result is
    // null.
    return find(key);
}

void MarrowenRowSet::update(const ValueMap &meta, ValueMap data) {
    put(convert::toText(meta["key"]), std::move(data));
}

void MarrowenRowSet::remove(const ValueMap &meta) {
    remove(find(convert::toText(meta["key"])));
}

void MarrowenRowSet::remove(const Row &row) {
    // A key that isn't there raises no delete events, but the frame event still follows.
    if (row)
        drop(row);
    scheduleFrameAfterChange();
}

void MarrowenRowSet::reset() {
    // The rows go without any delete events; only the frame event tells of it.
    _rows.clear();
    _byKey.clear();
    scheduleFrameAfterChange();
    deviceAuthorityBecomeDirty();
}

ValueMap MarrowenRowSet::nativeData() const {
    ValueMap rows;
    for (const Row &row : _rows)
        rows.set(row->_key, row->_data);
    return rows;
}

Filtered<MarrowenRowSet> MarrowenRowSet::where(std::string_view column, std::string_view operatorText,
                                               const Value &value) const {
    if (const auto operation = parseOperator(operatorText))
        return where(column, *operation, value);
    // An unknown operator lets no row pass, so the caller gets an empty set and not null.
    return Filtered(new MarrowenRowSet(_marrowenObject, _name));
}

Filtered<MarrowenRowSet> MarrowenRowSet::where(std::string_view column, Operator operation, const Value &value) const {
    const auto passing = Filtered(new MarrowenRowSet(_marrowenObject, _name));
    for (const Row &row : _rows)
        if (test((*row)[column], operation, value)) {
            // The rows are shared, not copied, and still belong to the set that they came from. A
            // write to one shows in both, and its `next` and `prev` walk the full set, not the
            // filtered one.
            passing->_rows.push_back(row);
            passing->_byKey.emplace(row->_key, row);
        }
    return passing;
}

bool MarrowenRowSet::test(const Value &rowValue, Operator operation, const Value &filterValue) {
    if (operation == In || operation == NotIn) {
        const ValueList list = filterValue.list();
        // Each element is compared by its own kind, so a list may mix kinds. An empty list makes
        // `In` false and `NotIn` true.
        const bool isIn = std::any_of(list.begin(), list.end(),
                                      [&](const Value &element) { return test(rowValue, Equals, element); });
        return isIn == (operation == In);
    }
    // The filter's kind decides: against the text "5" the number 5 is compared as text and is
    // equal. A value that can't be converted fails even `NotEquals`, whereas `NotIn` accepts it,
    // because there it merely equals no element.
    const std::optional<Value> value = convertedTo(filterValue.kind(), rowValue);
    if (!value)
        return false;
    if (operation == Equals || operation == NotEquals) {
        // Whole numbers are compared as integers, since a double can't tell 9007199254740993 from
        // 9007199254740992.
        const bool isWhole = value->kind() == Value::Kind::Long;
        const bool isEqual = isWhole             ? value->integer() == filterValue.integer()
                             : value->isNumber() ? value->number() == filterValue.number()
                                                 : *value == filterValue;
        return isEqual == (operation == Equals);
    }
    // Order is by number only: texts take part if they can be read as numbers, and otherwise the
    // row fails.
    const auto left = reading::number(*value);
    const auto right = reading::number(filterValue);
    if (!left || !right)
        return false;
    // The setting picks the precision. As floats, 16777217 and 16777216 are the same, so
    // `GreaterThan` is false for them; as doubles it is true.
    return Helpers::settingBool("toDouble_switch") ? compare(*left, operation, *right)
                                                   : compare(float(*left), operation, float(*right));
}

bool MarrowenRowSet::test(const Value &rowValue, std::string_view operatorText, const Value &filterValue) {
    const auto operation = parseOperator(operatorText);
    return operation && test(rowValue, *operation, filterValue);
}

std::optional<MarrowenRowSet::Operator> MarrowenRowSet::parseOperator(std::string_view text) {
    const auto found = std::find(operatorTexts.begin(), operatorTexts.end(), text);
    if (found == operatorTexts.end())
        return {};
    return Operator(found - operatorTexts.begin());
}

std::vector<MarrowenRowSet::Row> MarrowenRowSet::sort(std::string_view column, bool desc) const {
    std::vector<std::pair<double, Row>> ordered;
    ordered.reserve(_rows.size());
    for (const Row &row : _rows) {
        const double number = row->getDouble(column);
        // NaN counts as 0, because it compares false with everything and would break the
        // consistent order that `std::stable_sort` requires.
        ordered.emplace_back(std::isnan(number) ? 0 : number, row);
    }
    std::stable_sort(ordered.begin(), ordered.end(), [&](const auto &left, const auto &right) {
        // Descending swaps the comparison rather than reversing the result, so rows with equal
        // numbers keep the set's order in both directions.
        return desc ? left.first > right.first : left.first < right.first;
    });
    std::vector<Row> rows;
    rows.reserve(ordered.size());
    for (auto &[number, row] : ordered)
        rows.push_back(std::move(row));
    return rows;
}

int MarrowenRowSet::distinct(std::string_view column) const {
    std::unordered_set<std::string> values; // the number 1 and the text "1" are two
    for (const Row &row : _rows) {
        // A row without the column reads as its type row's value or 0, and that counts as a value
        // too.
        const Value value = (*row)[column];
        values.insert(char('a' + int(value.kind())) + convert::toText(value));
    }
    return int(values.size());
}

float MarrowenRowSet::max(std::string_view column) const {
    // Starting at 0 makes 0 the least result: an empty set gives 0, and so do -3 and -1.
    float most = 0;
    for (const Row &row : _rows)
        most = std::max(most, row->getFloat(column));
    return most;
}

float MarrowenRowSet::sum(std::string_view column) const {
    float sum = 0;
    for (const Row &row : _rows)
        sum += row->getFloat(column);
    return sum;
}

ValueList MarrowenRowSet::list(std::string_view columnName) const {
    ValueList values;
    // Takes the row's own data, without the fallbacks to the type row and 0 that the other queries
    // use.
    for (const Row &row : _rows)
        values.add(row->_data[columnName]);
    return values;
}

MarrowenRowSet::Row MarrowenRowSet::next(const Row &current, std::string_view sortColumn) const {
    // Sorts anew in ascending order on each call, so a walk through the whole set is better done
    // over one result of `sort`.
    return adjacent::next(sort(sortColumn), current.get());
}

MarrowenRowSet::Row MarrowenRowSet::prev(const Row &current, std::string_view sortColumn) const {
    return adjacent::prev(sort(sortColumn), current.get());
}

MarrowenRowSet::Row MarrowenRowSet::find(const std::string &key) const {
    const auto found = _byKey.find(key);
    return found == _byKey.end() ? nullptr : found->second;
}

void MarrowenRowSet::put(const std::string &key, ValueMap data) {
    Row row = find(key);
    // For a new key the handlers get a null row here, as there is none yet.
    raise(onBeforeUpdate, row);
    if (row) {
        // Being named by an update spares a row that was marked for removal.
        row->setPurgeTaget(false);
        row->receiveUpdateFromRowSet(std::move(data));
    } else {
        if (onBeforeAdd.hasHandlers() && MarrowenAuthority::SEND_EVENTS())
            onBeforeAdd.raise(shared_from_this());
        row = std::make_shared<MarrowenRow>(*this, std::move(data));
        // Stored before `onAdd`, so that handlers find the new row in the set. An existing row
        // marks the set as dirty by itself, in `receiveUpdateFromRowSet`.
        store(key, row);
        deviceAuthorityBecomeDirty();
        raise(onAdd, row);
    }
    raise(onUpdate, row);
    scheduleFrameAfterChange();
}

void MarrowenRowSet::store(const std::string &key, const Row &row) {
    row->_key = key;
    Row &place = _byKey[key];
    // A handler may have made the same row meanwhile.
    if (place)
        std::replace(_rows.begin(), _rows.end(), place, row);
    else
        _rows.push_back(row);
    // Assigned last, because the replacement above still needs the old row in `place`. The new row
    // thus takes over the old one's position.
    place = row;
}

void MarrowenRowSet::drop(const Row &row) {
    raise(onBeforeDelete, row);
    row->onBeforeDelete.raise(row); // also while events are off: who shows the row must let go of it
    row->setPurgeTaget(false);
    // A handler of the events above may have removed the row already or put another under its key,
    // and that other row has to stay.
    if (find(row->_key) == row) {
        _byKey.erase(row->_key);
        std::erase(_rows, row);
    }
    raise(onDelete, row);
}

void MarrowenRowSet::fill(const ValueMap &rows) {
    // Entries that aren't maps are skipped. A key that is there already gets a new row object, so
    // pointers to the old one no longer lead to the set's row.
    for (const auto &[key, columns] : rows)
        if (columns.isMap()) {
            store(std::string(key), std::make_shared<MarrowenRow>(*this, columns.map()));
            deviceAuthorityBecomeDirty();
        }
}

void MarrowenRowSet::replace(const ValueMap &rows) {
    _rows.clear();
    _byKey.clear();
    // On the device the saved rows come back first and the given ones are laid over them: a and b
    // in the file with b and c given leave a, the given b, and c. For the server's data this reads
    // nothing, so only the given rows remain.
    deviceAuthorityRead();
    fill(rows);
}

void MarrowenRowSet::raise(const Event<Row> &event, const Row &row) {
    if (event.hasHandlers() && MarrowenAuthority::SEND_EVENTS())
        event.raise(row);
}

void MarrowenRowSet::scheduleFrameAfterChange() {
    if (_frameAfter || !OnFrameAfterChange.hasHandlers())
        return;
    _frameAfter = true;
    // The captured pointer keeps the row set alive until the event has been raised.
    nextFrame([rowSet = shared_from_this()] {
        rowSet->_frameAfter = false;
        rowSet->OnFrameAfterChange.raise();
    });
}

void MarrowenRowSet::deviceAuthorityBecomeDirty() {
    // The flag lets a set register with the writer once until it is written, however many changes
    // come in between.
    if (_deviceAuthorityDirty || !_marrowenObject.authority().isDevice())
        return;
    _deviceAuthorityDirty = true;
    _marrowenObject.authority().write().becameDirty(shared_from_this());
}

void MarrowenRowSet::deviceAuthorityWrite() {
    if (!_deviceAuthorityDirty)
        return;
    // Cleared before the write, since `deviceAuthorityBecomeDirty` returns early while it is set
    // and a failed write could then not register again.
    _deviceAuthorityDirty = false;
    if (!DeviceFile::write(deviceAuthorityInternalFileName(), nativeData()))
        deviceAuthorityBecomeDirty(); // the disk is full: try again at the next flush
}

void MarrowenRowSet::deviceAuthorityRead() {
    if (_marrowenObject.authority().isDevice())
        fill(DeviceFile::read(deviceAuthorityInternalFileName()));
}

std::string MarrowenRowSet::DeviceAuthorityInternalFileName(const std::string &objectType, const std::string &objectId,
                                                            const std::string &rowSet) {
    const auto platform = Config::DistributionPlatform();
    std::string folder = "deviceAuthority/" + std::string(enumName(platform));
    // Several players share one browser.
    if (platform == DistributionPlatform::FacebookCanvas)
        folder += "/" + PublishingEngine::AuthenticationFacebook::UserId();
    // For the type "user", the id "A1" and the row set "users" the path ends in
    // "/user_A1/users.json". Reading and writing both build it here, so a change to any part
    // leaves files that are already saved unread.
    return folder + "/" + objectType + "_" + objectId + "/" + rowSet + ".json";
}

std::string MarrowenRowSet::deviceAuthorityInternalFileName() const {
    return DeviceAuthorityInternalFileName(_marrowenObject.type(), _marrowenObject.id(), _name);
}
