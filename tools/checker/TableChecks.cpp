#include "engine/base/Log.h"
#include "engine/device/Folder.h"
#include "engine/device/MappedFile.h"
#include "engine/object/Resources.h"
#include "engine/value/Convert.h"
#include "engine/value/Json.h"
#include "engine/value/Pattern.h"
#include "engine/value/TabSeparated.h"
#include "gameserver/rules/TableCheck.h"
#include "tools/checker/Checks.h"
#include "tools/checker/SourceFile.h"
#include "tools/checker/TableMarkup.h"
#include "tools/checker/TableReferences.h"

#include <algorithm>
#include <filesystem>

using namespace engine;
using convert::toText;
using gameserver::TableFile;

namespace {

void complain(const std::string &place, const std::string &column, const std::string &problem) {
    if (!problem.empty())
        log::error(place + ": " + column + ": " + problem);
}

// --- Tables and their headings ---

struct Headings {
    std::string table;
    std::string place;
    std::vector<std::string> names;
};

// A table is a file, or a folder with several.
std::string tableOf(const std::string &path) {
    static const Pattern name("^gameserver/((tables|private)/)?([^./]+)");
    return std::string(name.find(path)->groups[2]);
}

std::vector<Headings> readHeadings() {
    std::vector<Headings> all;
    for (const std::string &path : Resources::filesBelow("gameserver")) {
        if (!path.ends_with(".tsv"))
            continue;
        const std::string file = Resources::file(path);
        const std::vector<tsv::Line> lines = tsv::read(MappedFile(file).content());
        if (!lines.empty())
            all.push_back({tableOf(path), file + ":" + std::to_string(lines[0].number), lines[0].cells});
    }
    return all;
}

std::string problemOf(const std::string &heading, const std::set<std::string> &read, const CheckedTables &tables) {
    const std::string name = heading.substr(0, heading.find('.'));
    const std::set<std::string> &languages = tables.valuesOf("languages", "code");
    if (name.size() < heading.size() && !languages.contains(heading.substr(name.size() + 1)))
        return "what stands behind the dot is no code of \"languages\"" +
               probably(heading.substr(name.size() + 1), languages);
    if (name.empty() || name == "remark" || read.contains(name) || languages.contains(name))
        return "";
    const std::string meant = probably(name, read);
    return "nothing reads this column" + (meant.empty() ? "; one for people is called \"remark\"" : meant);
}

void checkHeadings(const CheckedTables &tables) {
    const std::vector<Headings> files = readHeadings();
    std::set<std::string> read;
    for (const Headings &headings : files)
        std::ranges::copy_if(headings.names, std::inserter(read, read.end()),
                             [&](const std::string &name) { return tables.code().has(name); });
    for (const Headings &headings : files) {
        if (!tables.code().has(headings.table))
            log::error(headings.place + ": nothing reads a table called " + headings.table);
        for (const std::string &name : headings.names)
            complain(headings.place, name, problemOf(name, read, tables));
    }
}

// --- Rows ---

// Prose may begin with a bracket too.
bool isMeantAsJson(std::string_view text) {
    constexpr std::string_view insideList = "\"{[0123456789";
    return text.starts_with("{\"") ||
           (text.starts_with('[') && text.size() > 1 && insideList.find(text[1]) != insideList.npos);
}

void checkCell(const std::string &column, const Value &cell, const TableFile::Line &line, const CheckedTables &tables) {
    const std::string_view text = cell.text();
    const bool isMarkup = text.starts_with('[') || text.starts_with("needs ") || text.starts_with("gives ");
    std::string error;
    if (isMeantAsJson(text))
        json::decode(text, &error);
    else if (!text.empty() && !isMarkup && !convert::parseNumber(text) && tables.code().isNumber(column))
        error = "\"" + std::string(text) + "\" is no number";
    complain(line.place, column, error);
}

bool fits(const TableFile::Line &line, const std::string &condition) {
    const std::size_t equals = condition.find('=');
    return condition.empty() || toText(line.row[condition.substr(0, equals)]) == condition.substr(equals + 1);
}

void checkReference(const TableReference &reference, const CheckedTables &tables) {
    for (const TableFile::Line &line : tables.rows(reference.table))
        if (const std::string text = toText(line.row[reference.column]); !text.empty() && fits(line, reference.when))
            complain(line.place, reference.column, reference.target({text, line, tables}));
}

// A file that lacks the column is named once.
void checkNeeded(const std::string &table, const std::string &column, const CheckedTables &tables) {
    std::map<std::string, std::vector<const TableFile::Line *>> files;
    for (const TableFile::Line &line : tables.rows(table))
        files[line.place.substr(0, line.place.rfind(':'))].push_back(&line);
    for (const auto &[file, lines] : files) {
        const auto isEmpty = [&](const TableFile::Line *line) { return toText(line->row[column]).empty(); };
        if (lines.size() > 1 && std::ranges::all_of(lines, isEmpty))
            complain(file, column, "the rows need this column");
        else
            for (const TableFile::Line *line : lines)
                complain(line->place, column, isEmpty(line) ? "must not be empty" : "");
    }
}

} // namespace

void checkGameTables(const std::vector<SourceFile> &code) {
    const std::string newPlayer = Resources::file("gameserver/newPlayer.json");
    if (newPlayer.empty())
        return log::error("gameserver/newPlayer.json is missing");
    const Folder folder(std::filesystem::path(newPlayer).parent_path());
    gameserver::TableSources sources(folder, "");
    for (const TableFile::Line &line : sources.tables["levels"])
        gameserver::checkLevel(line, sources.mistakes);
    for (const std::string &mistake : sources.mistakes.all())
        log::error(mistake);
    if (sources.objects.empty() || sources.newPlayer.empty())
        return;

    const CheckedTables tables(sources, code);
    checkHeadings(tables);
    checkNewPlayer(folder, tables);
    checkMarkup(folder, tables);
    for (const auto *all : {&sources.tables, &sources.privateTables})
        for (const auto &[name, lines] : *all)
            for (const TableFile::Line &line : lines)
                for (const auto [column, cell] : line.row)
                    checkCell(std::string(column), cell, line, tables);
    for (const TableReference &reference : tableReferences)
        if (reference.table != "*")
            checkReference(reference, tables);
        else
            for (const auto &[name, lines] : sources.tables)
                checkReference({name, reference.column, reference.target}, tables);
    for (const auto &[table, column] : neededCells)
        checkNeeded(table, column, tables);
}
