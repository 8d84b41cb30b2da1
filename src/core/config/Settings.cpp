/*
 * Reads the "value" column of the table "settings" in two ways. Lookups by name go through an
 * index of the rows, which is rebuilt when TypeSelect::version() differs from the version it was
 * made from; lookups by id ask TypeSelect directly. The typed getters convert the row that was
 * found. The list, JSON and vector getters build on settingString, so a missing setting reaches
 * them as an empty text.
 */
#include "core/config/Settings.h"

#include "core/values/Conversion.h"
#include "data/tables/TypeSelect.h"
#include "engine/base/Log.h"
#include "engine/base/Static.h"
#include "engine/value/Convert.h"
#include "engine/value/Json.h"
#include "engine/value/ValueList.h"

using namespace engine;

namespace {

using Row = std::shared_ptr<TypeRow>;

// Many screens and every localised text ask by name.
struct Index {
    unsigned version = 0; // of the tables that it was made from
    // A name's place here is also its row's index in rows, so the two must grow together.
    MapKeys names;
    std::vector<Row> rows; // of two settings with one name the first counts
};
Static<Index> index;

void rebuild() {
    *index = {};
    // Noted before the table is fetched: when there is no table, the empty index stands for this
    // version and isn't rebuilt at every lookup.
    index->version = TypeSelect::version();
    const auto settings = TypeSelect::Select("settings");
    if (!settings)
        return;
    for (const Row &row : *settings) {
        const std::string name = convert::toText((*row)["name"]);
        if (index->names.find(name) == MapKeys::none) {
            index->names.add(name);
            index->rows.push_back(row);
        }
    }
}

// The pointer belongs to the index and holds until the next rebuild, so callers read from it at
// once and don't keep it.
const TypeRow *find(std::string_view name) {
    if (index->version != TypeSelect::version())
        rebuild();
    const std::size_t place = index->names.find(name);
    return place == MapKeys::none ? nullptr : index->rows[place].get();
}

Row find(int id) {
    Row row = TypeSelect::Select("settings", id);
    if (!row)
        log::error("There is no setting " + std::to_string(id));
    return row;
}

ListOrNone listOf(const std::string &text) {
    return ListOrNone(json::decode(text));
}

} // namespace

int Helpers::settingInt(std::string_view name, int defaultValue) {
    const TypeRow *row = find(name);
    return row ? row->getInt("value") : defaultValue;
}

float Helpers::settingFloat(std::string_view name, float defaultValue) {
    const TypeRow *row = find(name);
    return row ? row->getFloat("value") : defaultValue;
}

// Only a number above 0 counts as true; 0 and negative ones are false.
bool Helpers::settingBool(std::string_view name, bool defaultValue) {
    const TypeRow *row = find(name);
    return row ? row->getInt("value") > 0 : defaultValue;
}

std::string Helpers::settingString(std::string_view name, std::string_view defaultValue) {
    const TypeRow *row = find(name);
    return row ? row->getString("value") : std::string(defaultValue);
}

ListOrNone Helpers::settingList(std::string_view name) {
    return listOf(settingString(name));
}

std::vector<int> Helpers::settingListInt(std::string_view name) {
    return ConvertToIntList(settingList(name).list());
}

Value Helpers::settingJson(std::string_view name) {
    return json::decode(settingString(name));
}

Value Helpers::settingDictionary(std::string_view name) {
    const Value value = settingJson(name);
    return value.isMap() ? value : Value();
}

std::shared_ptr<MarrowenMLNode> Helpers::settingMML(std::string_view name) {
    const TypeRow *row = find(name);
    return row ? row->getMML("value") : nullptr;
}

bool Helpers::SettingExists(std::string_view name) {
    return find(name);
}

int Helpers::settingInt(int id) {
    const Row row = find(id);
    return row ? row->getInt("value") : 0;
}

float Helpers::settingFloat(int id) {
    const Row row = find(id);
    return row ? row->getFloat("value") : 0;
}

std::string Helpers::settingString(int id) {
    const Row row = find(id);
    return row ? row->getString("value") : std::string();
}

// Asks the table itself instead of find(), which would log an error for a row that may well be
// absent.
bool Helpers::settingBool(int id, bool defaultValue) {
    const Row row = TypeSelect::Select("settings", id);
    return row ? row->getInt("value") > 0 : defaultValue;
}

ListOrNone Helpers::settingList(int id) {
    return listOf(settingString(id));
}

std::vector<int> Helpers::settingListInt(int id) {
    return ConvertToIntList(settingList(id).list());
}

Value Helpers::settingJson(int id) {
    return json::decode(settingString(id));
}

glm::vec3 Helpers::settingVector2(int id) {
    return stringToVector2(settingString(id));
}

glm::vec3 Helpers::settingVector3(int id) {
    return stringToVector3(settingString(id));
}

std::shared_ptr<MarrowenMLNode> Helpers::settingMML(int id, int level) {
    const Row row = find(id);
    return row ? row->getMML("value", level) : nullptr;
}

glm::vec3 Helpers::stringToVector2(std::string_view text) {
    const glm::vec3 vector = stringToVector3(text);
    return {vector.x, vector.y, 0};
}

// Reads up to three numbers between commas; a fourth is ignored, and a part that is no number
// becomes 0. "(1.5,2)" loses its brackets, "1.5" ends at place 3 and "2" at the end of the text,
// place 5; begin is then 6, past the size, so z keeps its 0.
glm::vec3 Helpers::stringToVector3(std::string_view text) {
    std::string numbers(text);
    std::erase_if(numbers, [](char character) { return character == '(' || character == ')'; });
    glm::vec3 vector(0);
    std::size_t begin = 0;
    // begin may equal the size, as after a closing comma, and gives an empty part; beyond the size
    // substr would throw.
    for (int part = 0; part < 3 && begin <= numbers.size(); ++part) {
        const std::size_t end = std::min(numbers.find(',', begin), numbers.size());
        vector[part] = float(convert::parseNumber(std::string_view(numbers).substr(begin, end - begin)).value_or(0));
        begin = end + 1;
    }
    return vector;
}
