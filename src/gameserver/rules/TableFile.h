#pragma once

#include "engine/device/Folder.h"
#include "engine/value/ValueMap.h"
#include "gameserver/rules/Mistakes.h"

#include <string>
#include <string_view>
#include <vector>

namespace gameserver {

// Reads game tables as designers write them: one row a line, the cells between tabs, the names of the columns on top.
// Lines that begin with "#" are remarks. Prices and rewards may stand in words, such as "needs 100 gems" or
// "gives 40 coins, 1 wild"; the items that they name stand in a table of their own.
class TableFile {
public:
    // The items are in the folder's "items.tsv". In every cell, {chat} stands for that address. What is wrong in a file
    // is added to the mistakes, which must outlive the reader.
    TableFile(const engine::Folder &folder, std::string_view chatAddress, Mistakes &mistakes);

    // The same items, for the tables of another folder.
    TableFile in(const engine::Folder &folder) const;

    // A row, and where it stands.
    struct Line {
        engine::ValueMap row;
        std::string place; // "file:line"

        std::string id() const;
        bool hasMadeId() const; // it has none in its file, which mustn't name this one
    };

    // The rows of "TABLE.tsv", then those of the files in the folder "TABLE" by their names; one of the two is enough.
    // A row without an id gets one that follows from its column "key", or else "name".
    std::vector<Line> read(const std::string &table) const;

    // The text of a file that reads as these rows. They have the same columns, and no tabs in their cells. The columns
    // begin like those of the model, with all its languages, so that the lines fit into the model's own file.
    static std::string write(const std::vector<engine::ValueMap> &rows, const engine::ValueMap &model);

private:
    std::vector<std::string> files(const std::string &table) const;
    void readFile(const std::string &file, std::vector<Line> &lines) const;
    void readWords(const std::string &table, Line &line) const;
    engine::Value cell(std::string text) const;
    engine::Value tokens(std::string_view operation, std::string_view amounts, const std::string &owner) const;

    engine::Folder _folder;
    engine::ValueMap _items; // by name
    std::string _chatAddress;
    Mistakes *_mistakes;
};

} // namespace gameserver
