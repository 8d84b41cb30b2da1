#pragma once

#include "engine/value/Enum.h"
#include "gameserver/rules/TableSources.h"
#include "tools/checker/SourceNames.h"

#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

class AssetBundle;

// The game server's tables, for checks that look something up in them.
class CheckedTables {
public:
    using Lines = gameserver::TableSources::Lines;
    using Names = std::set<std::string>;

    CheckedTables(const gameserver::TableSources &sources, const std::vector<SourceFile> &code)
        : _sources(sources), _code(code) {}

    const gameserver::TableSources &sources() const { return _sources; }
    const SourceNames &code() const { return _code; }

    // Empty when there is no such table. Those that the game doesn't get are called "private/clubs".
    const Lines &rows(const std::string &table) const;
    // All that stands in a column, also in lists.
    const Names &valuesOf(const std::string &table, const std::string &column) const;
    // As it comes with the program or from the game server; null when it does neither.
    std::shared_ptr<AssetBundle> bundle(const std::string &name) const;

private:
    const gameserver::TableSources &_sources;
    const SourceNames _code;
    mutable std::map<std::string, Names> _values;
    mutable std::map<std::string, std::shared_ptr<AssetBundle>> _bundles;
};

// What a column of the game tables may name. Each gets a cell that isn't empty, and says what is wrong with it.
namespace target {

struct Cell {
    std::string text;
    const gameserver::TableFile::Line &line;
    const CheckedTables &tables;
};
using Target = std::function<std::string(const Cell &cell)>;

// The id of a row, or several as in "3, 1, 2"; 0 and -1 are none. With a column, what stands in it.
Target row(const std::string &table, const std::string &column = "id");
// Whatever one of the two knows.
Target either(const Target &one, const Target &other);
// The id of a row in the table that another column names.
Target rowOfTableIn(const std::string &column);
// A word that the code knows, or one of a few of which it need not know all.
std::string word(const Cell &cell);
Target oneOf(const CheckedTables::Names &words);
template <engine::Enumeration E> std::string member(const Cell &cell);
// From one hour to another, also over midnight: "17-21".
std::string hours(const Cell &cell);
// A setting that the code reads, by its name or by its id, with a value of the right kind.
std::string setting(const Cell &cell);
// What Content.h shows in an image: a picture, or a template.
std::string picture(const Cell &cell);
std::string screen(const Cell &cell);
// A dialog's class, or a key of "prefabs".
std::string dialog(const Cell &cell);
// A content bundle, in the version and with the digest of its row.
std::string bundle(const Cell &cell);
std::string material(const Cell &cell);
std::string colour(const Cell &cell);
// The ending of materials of assets/fonts/, such as "dusk".
std::string fontStyle(const Cell &cell);
// A file that the server hands out, below clients/art/.
std::string clientArt(const Cell &cell);
// Of a power-up that the bar may grant.
std::string barPowerup(const Cell &cell);
// Cards that lie within the table's field, with traps that the game knows.
std::string layout(const Cell &cell);
// A letter's text: the code fills each place in it, such as %rank%.
std::string letter(const Cell &cell);
// The pictures that a lesson of "education" shows.
std::string panels(const Cell &cell);
// Rows of "collections" with pieces and pictures.
std::string puzzles(const Cell &cell);
// A row of "iaps" that only a sale offers.
std::string salePackage(const Cell &cell);
// The reward of an item that costs real money, which must be that of its row of "iaps".
std::string payoutOfProduct(const Cell &cell);
// The id of a row that follows another without a gap.
Target nextId(const std::string &table);
// The overrides of an A/B test: table, row and column; template, object, component and field.
std::string cellOverrides(const Cell &cell);
std::string templateOverrides(const Cell &cell);

} // namespace target

// The known name that was probably meant, or else all when they are few: "; is it rarity?"
std::string probably(const std::string &name, const CheckedTables::Names &known);

template <engine::Enumeration E> std::string target::member(const Cell &cell) {
    constexpr auto &names = engine::enumeration::names<E>;
    CheckedTables::Names words(names.begin(), names.end());
    words.erase("");
    return oneOf(words)(cell);
}
