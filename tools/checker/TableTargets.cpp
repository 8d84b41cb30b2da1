/*
 * Decides whether a cell of the game tables names something that exists, and words the problem if
 * it doesn't. A target is a function from a cell to a message, empty when nothing is wrong; some
 * are plain functions, others are built around a table or column name, and several hand part of
 * their work to another target. They ask CheckedTables, which fills its caches of column values
 * and bundles at the first question, or the engine's resources. For many unknown names, probably
 * adds a suggestion to the message.
 */
#include "tools/checker/TableTargets.h"

#include "core/creation/Creation.h"
#include "core/values/ClosestMatch.h"
#include "engine/device/MappedFile.h"
#include "engine/draw/Colour.h"
#include "engine/draw/Material.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Resources.h"
#include "engine/object/Template.h"
#include "engine/value/Convert.h"
#include "engine/value/Digest.h"
#include "engine/value/Json.h"
#include "engine/value/Pattern.h"
#include "engine/value/TabSeparated.h"
#include "engine/value/Unicode.h"
#include "engine/value/ValueList.h"
#include "game/cards/PlayCard.h"
#include "game/powerups/Powerup.h"
#include "gameserver/rules/Amount.h"
#include "server/bundles/AssetBundle.h"
#include "server/downloads/RemoteImageLoader.h"

#include <algorithm>
#include <glm/common.hpp>
#include <glm/vector_relational.hpp>

using namespace engine;
using convert::toText;
using Names = CheckedTables::Names;

namespace {

// "3, 1, 2" and "[3,1,2]" are three, and most cells are one.
std::vector<std::string> itemsIn(std::string_view cell) {
    // Only a pair of brackets is taken off, so "[3,1,2]" and "3, 1, 2" give the same three items.
    if (cell.starts_with('[') && cell.ends_with(']'))
        cell = cell.substr(1, cell.size() - 2);
    std::vector<std::string> items;
    for (std::string_view item : tsv::split(cell, ",")) {
        // An item of nothing but spaces has no first other character, and the search gives npos.
        // The minimum turns that into the item's length, so the item becomes empty and is dropped.
        item.remove_prefix(std::min(item.find_first_not_of(' '), item.size()));
        if (!item.empty())
            items.emplace_back(item);
    }
    return items;
}

Names pathsOf(const ClassInfo &kind) {
    const std::vector<std::string> paths = Resources::paths(kind);
    return {paths.begin(), paths.end()};
}

// Loads the asset rather than looking for its path, so one that exists but can't be loaded as this
// class is a problem too. The paths of the same class serve for the suggestion.
template <class T> std::string asset(const std::string &what, const std::string &path) {
    return Resources::load<T>(path) ? ""
                                    : "there is no " + what + " " + path + probably(path, pathsOf(ClassInfo::of<T>()));
}

// Finds what a cell names as the game does, but without a download.
class Finder : public Helpers::Creator {
public:
    explicit Finder(const CheckedTables &tables) : _tables(tables) {}

    // Set by doCreate and read once create has returned; it stays empty when the picture was
    // found.
    std::string problem;

protected:
    // Without a bundle, a web address passes unopened and anything else must be a picture among
    // the resources. With one, the name must stand in "asset_bundles" before the bundle is opened
    // to look for the picture.
    void doCreate(const ClassInfo &kind) override {
        if (bundle.empty())
            problem = RemoteImageLoader::IsAddress(path) ? "" : asset<Sprite>("picture", path);
        else if (const auto &known = _tables.valuesOf("asset_bundles", "name"); !known.contains(bundle))
            problem = "there is no bundle " + bundle + probably(bundle, known);
        else if (const auto found = _tables.bundle(bundle); found && !found->load(kind, path)) // else told once, there
            problem = "the bundle " + bundle + " has no picture " + path;
    }

private:
    const CheckedTables &_tables;
};

} // namespace

const CheckedTables::Lines &CheckedTables::rows(const std::string &table) const {
    // Static, so that the reference returned for an unknown table stays valid after the call.
    static const Lines none;
    const bool isPrivate = table.starts_with("private/");
    const auto &tables = isPrivate ? _sources.privateTables : _sources.tables;
    // "private/clubs" is looked up as "clubs" among the private tables.
    const auto found = tables.find(isPrivate ? table.substr(table.find('/') + 1) : table);
    return found == tables.end() ? none : found->second;
}

const Names &CheckedTables::valuesOf(const std::string &table, const std::string &column) const {
    // Cached under "table.column". An empty set is kept as well, so an unknown table is searched
    // once, and references handed out stay valid because a map doesn't move its entries when it
    // grows.
    const auto [values, isNew] = _values.try_emplace(table + "." + column);
    if (isNew)
        for (const gameserver::TableFile::Line &line : rows(table))
            for (const std::string &item : itemsIn(toText(line.row[column])))
                values->second.insert(item);
    return values->second;
}

std::shared_ptr<AssetBundle> CheckedTables::bundle(const std::string &name) const {
    const auto [bundle, isNew] = _bundles.try_emplace(name);
    // Rows are searched only at the first question for a name. Later calls loop over an empty list
    // and return what was kept, even if that is null.
    for (const gameserver::TableFile::Line &line : isNew ? rows("asset_bundles") : Lines()) {
        if (toText(line.row["name"]) != name)
            continue;
        const std::string version = name + "/" + toText(line.row["version"]);
        // The folder comes before the archive. Version 3 of a bundle "farm" is sought in
        // bundles/farm/3/editor/farm, then in farm/3.tar below the server's bundles. If several
        // rows have the name, the last one decides.
        bundle->second = AssetBundle::ofFolder("bundles/" + version + "/editor/" + name);
        const MappedFile archive(Resources::file("gameserver/clients/art/bundles/" + version + ".tar"));
        // An archive counts only if its SHA-256 digest is the row's "hash", so a changed file with
        // an old hash gives no bundle. The content is copied because the mapping ends with this
        // pass of the loop.
        if (!bundle->second && digest::sha256(archive.content()) == toText(line.row["hash"]))
            bundle->second = AssetBundle::ofArchive(std::string(archive.content()));
    }
    return bundle->second;
}

target::Target target::row(const std::string &table, const std::string &column) {
    // Table and column are captured by value, as the target is called long after the strings
    // passed in may be gone.
    return [table, column](const Cell &cell) {
        if (cell.tables.rows(table).empty())
            return "there is no table \"" + table + '"';
        const Names &known = cell.tables.valuesOf(table, column);
        // With rows 1 to 5, "3, 0, 9" passes 3 as known and 0 as none, then reports 9. Only the
        // first unknown item is told.
        for (const std::string &item : itemsIn(cell.text))
            if (item != "0" && item != "-1" && !known.contains(item))
                return "no row of \"" + table + "\" has the " + column + " " + item + probably(item, known);
        return std::string();
    };
}

target::Target target::either(const Target &one, const Target &other) {
    // The second target is asked first, but its message is dropped. If both fail, the player of
    // the message is the first one, so the more helpful target belongs there.
    return [one, other](const Cell &cell) { return other(cell).empty() ? "" : one(cell); };
}

target::Target target::rowOfTableIn(const std::string &column) {
    // The table's name is read from the row being checked, so a target for it is built anew at
    // each call.
    return [column](const Cell &cell) { return row(toText(cell.line.row[column]))(cell); };
}

std::string target::word(const Cell &cell) {
    return cell.tables.code().has(cell.text) ? "" : "nothing in the game knows the word \"" + cell.text + '"';
}

std::string target::hours(const Cell &cell) {
    // Hours start at 0 to 23 and end at 0 to 24, without leading zeros. "22-6" and "17-24" match,
    // "24-6" and "08-10" don't.
    static const engine::Pattern form(R"(^(1?\d|2[0-3])-(1?\d|2[0-4])$)");
    return form.matches(cell.text) ? "" : "this is no time such as 17-21: \"" + cell.text + '"';
}

target::Target target::oneOf(const CheckedTables::Names &words) {
    return [words](const Cell &cell) {
        return words.contains(cell.text) ? "" : "this can't be \"" + cell.text + '"' + probably(cell.text, words);
    };
}

std::string target::setting(const Cell &cell) {
    const SourceNames &code = cell.tables.code();
    const std::string id(code.idOfSetting(cell.text)), value = toText(cell.line.row["value"]);
    // An id from the code is proof enough that the setting is read. Only without one must the name
    // itself occur in the code.
    if (id.empty() && !code.has(cell.text))
        return "nothing reads a setting " + cell.text;
    // The row must have the very id by which the code asks, or the game would not find this
    // setting.
    if (!id.empty() && id != cell.line.id())
        return "the game reads this setting by the id " + id;
    // An empty value passes, and so does one that the code doesn't read as a number.
    return value.empty() || !code.isNumber(cell.text) || convert::parseNumber(value) ? ""
                                                                                     : '"' + value + "\" is no number";
}

std::string target::picture(const Cell &cell) {
    const Value content = json::decode(cell.text);
    // Both ["prefab", path] and {"prefab": path} mean a template, which is checked as a screen.
    // Other text goes to the Finder as a picture.
    if (const Value path = content[0].text() == "prefab" ? content[1] : content["prefab"]; !path.isNone())
        return screen({toText(path), cell.line, cell.tables});
    const auto finder = std::make_shared<Finder>(cell.tables);
    finder->create<Sprite>(cell.text, nullptr);
    return finder->problem;
}

std::string target::screen(const Cell &cell) {
    return asset<Template>("template", cell.text);
}

std::string target::dialog(const Cell &cell) {
    // Either is enough: a class known under this name, or a row of "prefabs" with this key.
    const bool isKnown = ClassInfo::find(cell.text) || cell.tables.valuesOf("prefabs", "key").contains(cell.text);
    return isKnown ? "" : "there is no dialog " + cell.text;
}

std::string target::bundle(const Cell &cell) {
    return cell.tables.bundle(cell.text) ? ""
                                         : "assets/bundles has no folder with this version, and there is no archive "
                                           "with this \"hash\"; see assets/bundles/README.md";
}

std::string target::material(const Cell &cell) {
    return asset<Material>("material", cell.text);
}

std::string target::colour(const Cell &cell) {
    return Colour::parse(cell.text) ? "" : "there is no colour " + cell.text + "; Colour.cpp lists them all";
}

std::string target::fontStyle(const Cell &cell) {
    const Names paths = pathsOf(ClassInfo::of<Material>());
    // The style "dusk" needs a material whose path ends with " - dusk". The separator keeps "dusk"
    // from matching a longer last word.
    const bool isKnown =
        std::ranges::any_of(paths, [&](const std::string &path) { return path.ends_with(" - " + cell.text); });
    return isKnown ? "" : "no material of assets/fonts/ ends with \" - " + cell.text + '"';
}

std::string target::clientArt(const Cell &cell) {
    const std::string path = "gameserver/clients/art/" + cell.text;
    return Resources::file(path).empty() ? "there is no file assets/" + path : "";
}

std::string target::barPowerup(const Cell &cell) {
    // The row's id is what counts here, not the text of the cell.
    return Powerup::effectOf(int(cell.line.row["id"].integer()))
               ? ""
               : "the bar can't carry out this power-up, and would take it for nothing";
}

std::string target::layout(const Cell &cell) {
    // Half the width and height, since positions count from the middle: x runs from -1280 to 1280
    // and y from -480 to 480. A corner exactly on the edge still passes.
    constexpr glm::vec2 field(1280, 480); // from its middle
    int round = 0;
    // The decoded value has a name of its own so that it lives as long as the loop over its list.
    for (const Value cards = json::decode(cell.text)["rounds"]; const Value &each : cards.list()) {
        ++round;
        for (const Value &card : each.list()) {
            if (!isTrap(card["trap"].integer()))
                return "in round " + std::to_string(round) + " a card has the unknown trap " + toText(card["trap"]);
            // The outline's corners are tested, not the card's position, so a card whose middle
            // lies inside can still reach out.
            const CardOutline outline(card);
            for (const glm::vec2 corner : outline.corners())
                if (glm::any(glm::greaterThan(glm::abs(corner), field)))
                    return "in round " + std::to_string(round) + " the card at " + toText(card["x"]) + ", " +
                           toText(card["y"]) + " reaches out of the field; see tools/levels/README.md";
        }
    }
    return "";
}

std::string target::letter(const Cell &cell) {
    static const Pattern place("%(\\w+)%");
    // For "%rank%" the code is asked for "rank", while the message shows the place with its
    // percent signs.
    for (const Pattern::Match &match : place.findAll(cell.text))
        if (!cell.tables.code().has(match.groups[0]))
            return "nothing fills the place " + std::string(match.text);
    return "";
}

std::string target::panels(const Cell &cell) {
    const Value translations = json::decode(cell.text);
    for (const auto [language, text] : translations.map())
        for (const Value lesson = json::decode(text.text()); const auto [key, content] : lesson[0].map())
            if (key.ends_with("Img"))
                if (std::string problem = picture({toText(content), cell.line, cell.tables}); !problem.empty())
                    return problem;
    return "";
}

std::string target::puzzles(const Cell &cell) {
    const std::vector<std::string> ids = itemsIn(cell.text);
    for (const gameserver::TableFile::Line &puzzle : cell.tables.rows("collections"))
        for (const std::string column : {"piece_count", "sprite", "silhouette"})
            if (std::ranges::count(ids, puzzle.id()) && toText(puzzle.row[column]).empty())
                return "the row " + puzzle.id() + " of \"collections\" has no \"" + column + '"';
    return row("collections")(cell);
}

std::string target::salePackage(const Cell &cell) {
    // A product that doesn't exist passes this loop and is told by the lookup in "iaps" below.
    for (const gameserver::TableFile::Line &product : cell.tables.rows("iaps"))
        if (product.id() == cell.text && product.row["sale_package"].integer() != 1)
            return "a sale needs a product whose \"sale_package\" is 1";
    return row("iaps")(cell);
}

std::string target::payoutOfProduct(const Cell &cell) {
    // Payouts are compared as the amounts they are read into, put in words, so different spelling
    // of the same reward is no problem.
    const auto words = [](const Value &payout) { return gameserver::inWords(gameserver::readAmounts(payout)); };
    const std::string id = toText(cell.line.row["cost"]);
    for (const gameserver::TableFile::Line &product : cell.tables.rows("iaps"))
        if (product.id() == id && words(product.row["payout"]) != words(cell.line.row["payout"]))
            return "the player gets what the row " + id + " of \"iaps\" pays, and that is something else";
    return "";
}

target::Target target::nextId(const std::string &table) {
    return [table](const Cell &cell) {
        // Row 5 needs a row 4, while row 1 may begin the table because the one before it would be
        // 0.
        const std::string before = std::to_string(cell.line.row["id"].integer() - 1);
        const bool isNext = before == "0" || cell.tables.valuesOf(table, "id").contains(before);
        return isNext ? "" : "the row " + before + " is missing, and this one is never reached";
    };
}

std::string target::cellOverrides(const Cell &cell) {
    for (const auto [table, rows] : json::decode(cell.text).map())
        for (const auto [id, cells] : rows.map()) {
            const CheckedTables::Lines &lines = cell.tables.rows(std::string(table));
            const auto line = std::ranges::find(lines, id, &gameserver::TableFile::Line::id);
            // target::row gives the answer for a line that wasn't found, as it can tell a missing
            // table from a missing row.
            if (line == lines.end())
                return row(std::string(table))({std::string(id), cell.line, cell.tables});
            for (const auto [column, value] : cells.map())
                if (!line->row.has(column))
                    return "\"" + std::string(table) + "\" has no column " + std::string(column);
        }
    return "";
}

std::string target::templateOverrides(const Cell &cell) {
    for (const auto [path, objects] : json::decode(cell.text).map()) {
        // "_version" stands among the template paths but names no template, so nothing is loaded
        // for it.
        const Ref<SceneObject> whole = path == "_version" ? nullptr : Helpers::resourceLoad(path);
        if (!whole && path != "_version")
            return screen({std::string(path), cell.line, cell.tables});
        for (const auto [place, components] : objects.map()) {
            // An empty place means the template's root object.
            const Ref<SceneObject> object = place.empty() ? whole : whole->child(place);
            if (!object)
                return "the template " + std::string(path) + " has no object " + std::string(place);
            for (const auto [name, fields] : components.map()) {
                const ClassInfo *kind = ClassInfo::find(name);
                const auto isOfKind = [kind](const Component *component) { return component->classInfo().is(*kind); };
                // kind must be tested first, because isOfKind dereferences it.
                if (!kind || std::ranges::none_of(object->rawComponents(), isOfKind))
                    return std::string(place) + " has no " + std::string(name);
                for (const auto [field, value] : fields.map())
                    if (!kind->field(field))
                        return std::string(name) + " has no field " + std::string(field);
            }
        }
    }
    return "";
}

// Numbers are no misspelt names.
std::string probably(const std::string &name, const Names &known) {
    constexpr std::size_t shortest = 4, most = 12;
    constexpr int farthest = 2;
    // Case is ignored in the comparison, but the suggestion shows the known name as it is written.
    const std::string lower = unicode::lowerAscii(name);
    const auto distance = [&](const std::string &other) {
        return Helpers::LevenshteinDistance(lower, unicode::lowerAscii(other));
    };
    const auto closest = std::ranges::min_element(known, {}, distance);
    // "rarety" is one letter from "rarity" and gets it as a suggestion. Names under four
    // characters are too short for that, as two changes would turn them into almost anything. The
    // test for an empty set must come before closest is dereferenced.
    if (name.size() >= shortest && !convert::parseNumber(name) && closest != known.end() &&
        distance(*closest) <= farthest)
        return "; is it " + *closest + "?";
    std::vector<std::string> all(known.begin(), known.end());
    // The set is in text order, 1, 10, 2; this makes it 1, 2, 10. Names that are no numbers count
    // as 0 and keep their alphabetical order, because the sort is stable.
    std::ranges::stable_sort(all, {}, [](const std::string &other) { return convert::parseNumber(other).value_or(0); });
    std::string list;
    for (const std::string &other : all)
        list += (list.empty() ? "; there is " : ", ") + other;
    // More than twelve names would bury the message, so then nothing is added.
    return all.size() <= most ? list : "";
}
