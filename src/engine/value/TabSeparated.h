#pragma once

#include <string>
#include <string_view>
#include <vector>

// Tables as designers write them: one row a line, with tabs between the cells.
namespace engine::tsv {

struct Line {
    int number; // in the file, from 1
    std::vector<std::string> cells;
};

// Leaves out empty lines, and remarks, which begin with "#". A cell or remark may stand in quotes, as spreadsheets
// write it; in a cell that isn't JSON, "\n" is a line break. A byte order mark, which some of them write, is passed
// over.
std::vector<Line> read(std::string_view content);

std::vector<std::string_view> split(std::string_view text, std::string_view separator);

} // namespace engine::tsv
