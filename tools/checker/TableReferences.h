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

struct TableColumn {
    std::string table, column;
    std::string when = {};
};
extern const std::vector<TableColumn> neededCells; // must not be empty
extern const std::vector<TableColumn> uniqueCells; // of two alike only the first would be found
