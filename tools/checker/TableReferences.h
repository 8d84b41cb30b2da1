#pragma once

#include "tools/checker/TableTargets.h"

// What a column of the game tables refers to. TableReferences.cpp lists them all.
struct TableReference {
    std::string table; // "*" for any
    std::string column;
    target::Target target;
    std::string when = {}; // holds only for rows with such a cell, as in "type=4"
};

extern const std::vector<TableReference> tableReferences;
// Cells that must not be empty: a table and a column each.
extern const std::vector<std::pair<std::string, std::string>> neededCells;
