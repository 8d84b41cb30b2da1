/*
 * Checks how a file of cells between tabs becomes rows, and how its mistakes are gathered. Each
 * text is written to table.tsv, beside an items.tsv that tells which cell a name such as gems
 * stands for, and is then read back as a map from ids to rows. Mistakes are collected while
 * reading goes on: read(text) throws them at the end, while mistakesIn gives them as a list to
 * compare.
 */
#include "gameserver/rules/TableFile.h"
#include "engine/device/Folder.h"
#include "engine/value/Json.h"

#include <gtest/gtest.h>

#include <filesystem>

using engine::Value;
using gameserver::Mistakes;
using gameserver::TableFile;

namespace {

const engine::Folder &folder() {
    return engine::Folder::persistent();
}

// Leaves the mistakes to the caller. The address given to TableFile is what {chat} in a cell turns
// into.
Value read(std::string_view text, Mistakes &mistakes) {
    folder().write("items.tsv",
                   "name\trowSet\trowKey\tcolumn\ngems\tcurrencies\t1\tamount\nwild\tpower_ups\t1\tamount\n");
    folder().write("table.tsv", text);
    engine::ValueMap rows;
    for (const TableFile::Line &line : TableFile(folder(), "ws://here", mistakes).read("table"))
        rows.set(line.id(), line.row);
    return rows;
}

Value read(std::string_view text) {
    Mistakes mistakes;
    const Value rows = read(text, mistakes);
    // Without this a table that should be right could lose a row and the test would only see an
    // odd value.
    mistakes.throwIfAny();
    return rows;
}

std::vector<std::string> mistakesIn(std::string_view text) {
    Mistakes mistakes;
    read(text, mistakes);
    std::vector<std::string> all = mistakes.all();
    const std::string path = folder().path("") + "/";
    // The messages hold full paths, which differ from place to place. One message can name two
    // files, as in "is taken by table.tsv:2", so the search goes on until no path is left.
    for (std::string &what : all)
        for (std::size_t place; (place = what.find(path)) != what.npos;)
            what.erase(place, path.size());
    return all;
}

} // namespace

TEST(TableFileTest, ReadsCellsAsDesignersWriteThem) {
    // The text begins with a byte order mark, and its second remark is a quoted cell with empty
    // cells behind it. Neither these nor the empty line make a row.
    const Value rows = read("\xEF\xBB\xBF# a remark\n\"# \"\"another\"\"\"\t\t\nid\tname\tcost\n\n3\t7\tneeds 1 gem, "
                            "linear/5/2 wild\r\n4\tneeds friends\t\n"
                            "5\t\"say \"\"hi\"\"\"\n6\t{chat}\t1.50\n");
    // Whole numbers become integers, while 1.50 further down stays a text and keeps its last zero.
    EXPECT_EQ(rows["3"]["name"], Value(std::int64_t(7)));
    // Words of cost become a list of tokens. The singular "gem" finds the item gems, and
    // linear/5/2 becomes a func, as it depends on the level.
    EXPECT_EQ(rows["3"]["cost"].text(),
              R"([{"type":"cell","rowSet":"currencies","rowKey":"1","column":"amount","operator":">=","target":"1"},)"
              R"({"type":"cell","rowSet":"power_ups","rowKey":"1","column":"amount","operator":">=",)"
              R"("target":{"type":"func","func":"linear/5/2"}}])");
    EXPECT_EQ(rows["5"]["name"].text(), "say \"hi\"");
    // Row 5 ends before this column, and the missing cell reads as an empty text.
    EXPECT_EQ(rows["5"]["cost"].text(), "");
    EXPECT_EQ(rows["6"]["name"].text(), "ws://here");
    EXPECT_EQ(rows["6"]["cost"].text(), "1.50");
}

TEST(TableFileTest, NamesEachMistakeWithItsLine) {
    EXPECT_EQ(mistakesIn("id\tcost\tcost\n"
                         "1\t\tneeds 5 gmes\n"
                         "1\t\t\t2\n"
                         "\t5\n"
                         "1000000000\n"
                         "second\n"),
              (std::vector<std::string>{"table.tsv:1: the column cost stands here twice",
                                        "table.tsv:3: more cells than columns",
                                        "table.tsv:4: a row without an id needs a key or a name",
                                        "table.tsv:3: the id 1 is taken by table.tsv:2",
                                        "table.tsv:5: ids from 1000000000 on are the server's own",
                                        "table.tsv:6: the id \"second\" is no whole number",
                                        "table.tsv:2: cost: no item is called \"gmes\"; items.tsv lists them all"}));
}

TEST(TableFileTest, JoinsTheFilesOfAFolderAndNumbersTheirRows) {
    // These files have no id column, so their rows get ids of the server's own, from 1000000000
    // on. Their columns needn't match either: note exists only here, and row 7 of table.tsv gets
    // an empty one.
    folder().write("table/shop.tsv", "key\ttext\tnote\nShop.BUY\tBuy\tshort\n");
    folder().write("table/clubs.tsv", "key\ttext\nClub.JOIN\tJoin\n");
    const Value rows = read("id\tkey\ttext\n7\tDAYS\tdays\n");
    EXPECT_EQ(engine::json::encode(rows["7"]), R"({"id":7,"key":"DAYS","text":"days","note":""})");
    // Players' rows may hold such an id, so it must never change.
    EXPECT_EQ(rows["1397716988"]["text"].text(), "Buy");
    EXPECT_EQ(rows.map().size(), 3u);
    // A key must be unique across all files of the table. The mistake is told for the file that is
    // read later.
    EXPECT_EQ(mistakesIn("id\tkey\n7\tShop.BUY\n"),
              std::vector<std::string>{"table/shop.tsv:2: the name \"Shop.BUY\" is taken by table.tsv:2"});
    // Otherwise a later read of "table" from the same folder would take in these rows too.
    std::filesystem::remove_all(folder().path("table"));
}

TEST(TableFileTest, JoinsTheLanguagesOfAColumn) {
    // The column without an ending holds the English text. Empty translations are left out, and a
    // row that has none at all keeps a plain text instead of a JSON object. The two characters \n
    // in a cell become a line break.
    const Value rows = read("id\tname\tname.de\tname.es\n1\tOne\\nmore\t\tUno\n2\tTwo\n");
    EXPECT_EQ(engine::json::encode(rows["2"]), R"({"id":2,"name":"Two"})");
    EXPECT_EQ(rows["1"]["name"].text(), R"({"en":"One\nmore","es":"Uno"})");
}
