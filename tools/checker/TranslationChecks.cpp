/*
 * Reports texts in the gameserver's .tsv files that lack a translation, and translations whose
 * placeholders or tags differ from those of the source text. The languages come from the languages
 * table; each file is then read once and its rows are held against every one of them. The header
 * row pairs the columns: the texts of name have their German in name.de. Findings go to the log as
 * errors, so one bad row doesn't end the run.
 */
#include "engine/base/Log.h"
#include "engine/device/MappedFile.h"
#include "engine/object/Resources.h"
#include "engine/value/Pattern.h"
#include "engine/value/TabSeparated.h"
#include "tools/checker/Checks.h"

#include <algorithm>
#include <set>

using namespace engine;

namespace {

using Cells = std::vector<std::string>;

// The codes of those that players can choose, without the first, in which the texts are written.
std::vector<std::string> translationLanguages() {
    std::vector<std::string> codes;
    std::string code;
    forEachCell([&](const TableCell &cell) {
        // The code is remembered until the active cell of the same row arrives, so the code column
        // has to be visited before active.
        if (cell.table == "languages" && cell.column == "code")
            code = cell.text;
        else if (cell.table == "languages" && cell.column == "active" && cell.text == "1")
            codes.push_back(code);
    });
    if (!codes.empty())
        codes.erase(codes.begin());
    return codes;
}

// What the game puts in, and the tags: a translation may order them anew.
std::vector<std::string> marksIn(std::string_view text) {
    static const Pattern mark(R"(\{\d[^}]*\}|%\w+%|<[^>]+>)");
    std::vector<std::string> marks;
    for (const Pattern::Match &match : mark.findAll(text))
        marks.emplace_back(match.text);
    // Sorted, "{0} of {1}" and "{1} von {0}" give equal lists. A mark that stands twice in one
    // text and once in the other still makes a difference.
    std::ranges::sort(marks);
    return marks;
}

bool isTranslated(const Cells &columns, const std::string &column) {
    return column == "translations" ||
           std::ranges::any_of(columns, [&](const std::string &other) { return other.starts_with(column + "."); });
}

// A column that the file lacks is named once.
void checkRow(const Cells &columns, const Cells &cells, const std::string &language, const std::string &place,
              std::set<std::string> &lacking) {
    const auto textOf = [&](const std::string &column) {
        // A column that isn't found gets the index past the last one, which in a row no longer
        // than the header yields an empty text, as does a row that ends early.
        const auto index = std::size_t(std::ranges::find(columns, column) - columns.begin());
        return index < cells.size() ? cells[index] : std::string();
    };
    for (const std::string &column : columns) {
        const std::string text = textOf(column), translation = textOf(column + "." + language);
        if (column.find('.') != column.npos || text.empty() || !isTranslated(columns, column))
            continue;
        const bool hasColumn = std::ranges::count(columns, column + "." + language) > 0;
        // With the column in place, each empty cell is an error. Without it, only the first
        // insertion into lacking succeeds, so later rows stay quiet.
        if (translation.empty() && (hasColumn || lacking.insert(column + "." + language).second))
            log::error(place + ": \"" + text + "\" has no translation in the column " + column + "." + language);
        else if (!translation.empty() && marksIn(text) != marksIn(translation))
            log::error(place + ": \"" + translation + "\" has other placeholders or tags than the English");
    }
}

} // namespace

void checkTranslationsOfTables() {
    const std::vector<std::string> languages = translationLanguages();
    for (const std::string &path : Resources::filesBelow("gameserver")) {
        if (!path.ends_with(".tsv"))
            continue;
        const std::string file = Resources::file(path);
        const std::vector<tsv::Line> lines = tsv::read(MappedFile(file).content());
        // One set for each file, shared by its rows and languages.
        std::set<std::string> lacking;
        // Row 0 is the header. An empty file has no row 1, so lines[0] isn't touched.
        for (std::size_t row = 1; row < lines.size(); ++row)
            for (const std::string &language : languages)
                checkRow(lines[0].cells, lines[row].cells, language, file + ":" + std::to_string(lines[row].number),
                         lacking);
    }
}
