/*
 * Splits a table text into lines and those into cells, each copied, unquoted and given its line
 * breaks. Splitting comes before unquoting, so quotes don't protect a tab or line break inside a
 * cell.
 */
#include "engine/value/TabSeparated.h"

namespace engine::tsv {

namespace {

// Spreadsheets put a cell with quotes into quotes, and double those inside.
std::string unquoted(std::string_view cell) {
    // A lone quote would count as both opening and closing, hence the length check.
    if (cell.size() < 2 || !cell.starts_with('"') || !cell.ends_with('"'))
        return std::string(cell);
    std::string text;
    for (std::size_t i = 1; i + 1 < cell.size(); ++i) {
        text += cell[i];
        // Skips the second of two quotes: "say ""hi""" becomes say "hi".
        i += cell[i] == '"';
    }
    return text;
}

std::string withLineBreaks(std::string cell) {
    // In JSON the \n must stay an escape, as a raw line break inside its texts is malformed.
    if (!cell.starts_with("{\"") && !cell.starts_with('['))
        for (std::size_t at = 0; (at = cell.find("\\n", at)) != cell.npos;)
            cell.replace(at, 2, "\n");
    return cell;
}

} // namespace

std::vector<Line> read(std::string_view content) {
    std::vector<Line> lines;
    int number = 0;
    if (constexpr std::string_view byteOrderMark = "\xEF\xBB\xBF"; content.starts_with(byteOrderMark))
        content.remove_prefix(byteOrderMark.size());
    for (std::string_view text : split(content, "\n")) {
        // Skipped lines count too, so numbers match the file.
        ++number;
        if (text.ends_with('\r'))
            text.remove_suffix(1);
        if (text.empty() || text.starts_with('#') || text.starts_with("\"#"))
            continue;
        Line &line = lines.emplace_back(Line{number, {}});
        for (const std::string_view cell : split(text, "\t"))
            line.cells.push_back(withLineBreaks(unquoted(cell)));
    }
    return lines;
}

std::vector<std::string_view> split(std::string_view text, std::string_view separator) {
    std::vector<std::string_view> parts;
    // The separator must not be empty: it would be found at 0 forever.
    for (std::size_t end; (end = text.find(separator)) != text.npos; text.remove_prefix(end + separator.size()))
        parts.push_back(text.substr(0, end));
    parts.push_back(text);
    return parts;
}

} // namespace engine::tsv
