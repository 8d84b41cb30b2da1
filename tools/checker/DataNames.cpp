/*
 * Collects the names that tables, templates, two JSON files of the game server and the string
 * literals of the sources define, and answers whether a given name is among them. The constructor
 * fills the sets once; afterwards they are only read. Keys of nested maps end up in the same set
 * as table columns, so a lookup can't tell the two apart. For a name that is unknown, the static
 * functions at the end look for a known one that differs by a single slip.
 */
#include "tools/checker/DataNames.h"

#include "engine/device/MappedFile.h"
#include "engine/object/Resources.h"
#include "engine/value/Json.h"
#include "engine/value/Pattern.h"
#include "engine/value/TabSeparated.h"
#include "engine/value/Value.h"
#include "engine/value/ValueList.h"
#include "engine/value/ValueMap.h"
#include "tools/checker/Checks.h"

#include <algorithm>

using namespace engine;

namespace {

// Whether the longer word is the shorter one with a letter put in. A plural is a word of its own, and so is a name that
// begins with "_".
bool hasOneMore(std::string_view shorter, std::string_view longer) {
    // The index of the first difference. For "frends" and "friends" it is 2, and what follows,
    // "ends", must equal the longer word after its extra letter.
    const std::size_t same = std::size_t(std::ranges::mismatch(shorter, longer).in1 - shorter.begin());
    const bool isOther = (same == shorter.size() && longer.back() == 's') || (same == 0 && longer.front() == '_');
    // The comparison of sizes has to come first: it guarantees that same + 1 lies within the
    // longer word, where substr would otherwise throw.
    return longer.size() == shorter.size() + 1 && shorter.substr(same) == longer.substr(same + 1) && !isOther;
}

// Equal words count as a slip too, so a caller has to rule out known names first, as closest()
// does.
bool isSlip(std::string_view written, std::string_view meant) {
    if (written.size() != meant.size())
        return hasOneMore(written, meant) || hasOneMore(meant, written);
    const std::size_t at = std::size_t(std::ranges::mismatch(written, meant).in1 - written.begin());
    // When no letter differs, at is the size, and substr(at + 1) would throw; the first half of
    // the condition prevents that.
    if (at == written.size() || written.substr(at + 1) == meant.substr(at + 1))
        return true;
    // Two neighbours changed places: "cions" and "coins" differ first at 1, "io" is "oi" turned
    // round, and "ns" follows in both.
    return at + 1 < written.size() && written[at] == meant[at + 1] && written[at + 1] == meant[at] &&
           written.substr(at + 2) == meant.substr(at + 2);
}

} // namespace

DataNames::DataNames(const std::vector<SourceFile> &sources) {
    readTables();
    readTemplates();
    for (const auto &[owner, sets] : readJson("gameserver/objects.json").map())
        for (const auto &[name, keys] : sets.map()) {
            // Only what lies below a row set is entered as keys; its own name goes to _rowSets
            // alone.
            _rowSets.emplace(name);
            enterKeys(keys);
        }
    enterKeys(readJson("gameserver/newPlayer.json"));
    for (const SourceFile &file : sources) {
        // Texts of the game stay out of _columns. A misspelt column in a game source would
        // otherwise be known by its own mention, and comparing it with columns() would find
        // nothing.
        const bool isServer = file.isIn("gameserver");
        for (const SourceFile::Token &token : file.tokens())
            if (token.kind == SourceFile::Token::Text)
                (isServer ? _columns : _texts).emplace(token.text);
    }
}

// By their text alone: a template that is loaded here may just be loading the tutorial that asks for a name.
void DataNames::readTemplates() {
    static const Pattern name(R"(\bname=["']([^"']+))");
    for (const std::string &path : Resources::filesBelow("templates")) {
        const MappedFile file(Resources::file(path));
        for (const auto &match : name.findAll(file.content()))
            _objects.emplace(match.groups[0]);
    }
}

// The cells of some columns hold maps, whose keys can be shown too.
void DataNames::readTables() {
    forEachCell([this](const TableCell &cell) {
        _tables.insert(cell.table);
        _columnsByTable[cell.table].insert(cell.column);
        _columns.insert(cell.column);
        // A name of a setting is taken as it is, even if it begins with "{".
        if (cell.table == "settings" && cell.column == "name")
            _settings.insert(cell.text);
        else if (cell.text.starts_with('{'))
            enterKeys(json::decode(cell.text));
    });
}

Value DataNames::readJson(const std::string &path) {
    const std::string file = Resources::file(path);
    return file.empty() ? Value() : json::decode(MappedFile(file).content());
}

// Goes down through lists and maps to any depth. [{"name": "ace"}] enters "name" as a column and
// "ace" as an object; plain values at the top add nothing.
void DataNames::enterKeys(const Value &value) {
    if (value.isList())
        for (const Value &item : value.list())
            enterKeys(item);
    else if (value.isMap())
        for (const auto &[key, item] : value.map()) {
            _columns.emplace(key);
            if (std::string_view(key) == "name")
                _objects.emplace(item.text());
            enterKeys(item);
        }
}

// A key that is put together needs a first part that is a text of the sources. "prize12" passes
// through "prize" and digits, "leftTitle" only if "Title" is a text as well. Both parts have at
// least one letter or digit, as end runs from 1 to size - 1.
bool DataNames::isFilled(std::string_view key) const {
    if (_columns.contains(key) || _texts.contains(key))
        return true;
    // Sources may put a key together: "prize" and a number, or "left" and "Title".
    for (std::size_t end = 1; end < key.size(); ++end)
        if (const std::string_view rest = key.substr(end); _texts.contains(key.substr(0, end)))
            if (_texts.contains(rest) || rest.find_first_not_of("0123456789") == rest.npos)
                return true;
    return false;
}

bool DataNames::isObject(std::string_view name) const {
    // "Card12" becomes "Card", for sources that add a number to a name.
    const std::string_view unnumbered = name.substr(0, name.find_last_not_of("0123456789") + 1);
    return _objects.contains(name) || _texts.contains(name) || _texts.contains(unnumbered);
}

const DataNames::Names *DataNames::columnsOf(std::string_view table) const {
    const auto found = _columnsByTable.find(table);
    // The pointer leads into _columnsByTable and is good for as long as this object lives.
    return found == _columnsByTable.end() ? nullptr : &found->second;
}

std::string_view DataNames::closest(std::string_view name, const Names &names) {
    constexpr std::size_t tooShort = 4; // such words are often close to one another
    if (name.size() <= tooShort || names.contains(name))
        return {};
    // With several close names the first in the order of the set wins. The result is a view into
    // names, which must outlive it.
    const auto found = std::ranges::find_if(names, [&](const std::string &other) { return isSlip(name, other); });
    return found == names.end() ? std::string_view() : *found;
}

std::string_view DataNames::closestTable(std::string_view name, const Names &tables) {
    // isSlip() doesn't take a final "s" for a slip, so the plural is tried here. It has no lower
    // limit of length: "card" leads to "cards".
    const auto plural = tables.find(std::string(name) + "s");
    return plural == tables.end() || tables.contains(name) ? closest(name, tables) : *plural;
}
