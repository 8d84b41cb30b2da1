#include "gameserver/rules/TableFile.h"
#include "engine/device/Folder.h"
#include "engine/value/Json.h"

#include <gtest/gtest.h>

#include <filesystem>

using engine::Value;
using gameserver::TableFile;

namespace {

const engine::Folder &folder() {
    return engine::Folder::persistent();
}

Value read(std::string_view text) {
    folder().write("items.tsv",
                   "name\trowSet\trowKey\tcolumn\ngems\tcurrencies\t1\tamount\nwild\tpower_ups\t1\tamount\n");
    folder().write("table.tsv", text);
    engine::ValueMap rows;
    for (const TableFile::Line &line : TableFile(folder(), "ws://here").read("table"))
        rows.set(line.id(), line.row);
    return rows;
}

std::string mistake(std::string_view text) {
    try {
        read(text);
        return "none";
    } catch (const std::runtime_error &error) {
        std::string what = error.what();
        const std::string path = folder().path("") + "/";
        for (std::size_t place; (place = what.find(path)) != what.npos;)
            what.erase(place, path.size());
        return what;
    }
}

} // namespace

TEST(TableFileTest, ReadsCellsAsDesignersWriteThem) {
    const Value rows = read("# a remark\nid\tname\tcost\n\n3\t7\tneeds 1 gem, linear/5/2 wild\r\n4\tneeds friends\t\n"
                            "5\t\"say \"\"hi\"\"\"\n6\t{chat}\t1.50\n");
    EXPECT_EQ(rows["3"]["name"], Value(std::int64_t(7)));
    EXPECT_EQ(rows["3"]["cost"].text(),
              R"([{"type":"cell","rowSet":"currencies","rowKey":"1","column":"amount","operator":">=","target":"1"},)"
              R"({"type":"cell","rowSet":"power_ups","rowKey":"1","column":"amount","operator":">=",)"
              R"("target":{"type":"func","func":"linear/5/2"}}])");
    EXPECT_EQ(rows["5"]["name"].text(), "say \"hi\"");
    EXPECT_EQ(rows["5"]["cost"].text(), "");
    EXPECT_EQ(rows["6"]["name"].text(), "ws://here");
    EXPECT_EQ(rows["6"]["cost"].text(), "1.50");
}

TEST(TableFileTest, NamesTheLineOfAMistake) {
    EXPECT_EQ(mistake("id\tcost\n1\tneeds 5 gmes\n"), "table.tsv, line 2: no item is called \"gmes\"");
    EXPECT_EQ(mistake("id\n1\n1\n"), "table.tsv, line 3: the id 1 is taken by table.tsv, line 2");
    EXPECT_EQ(mistake("id\n1\t2\n"), "table.tsv, line 2: more cells than columns");
    EXPECT_EQ(mistake("cost\n5\n"), "table.tsv, line 2: a row without an id needs a key or a name");
    EXPECT_EQ(mistake("id\n1000000000\n"), "table.tsv, line 2: ids from 1000000000 on are the server's own");
}

TEST(TableFileTest, JoinsTheFilesOfAFolderAndNumbersTheirRows) {
    folder().write("table/shop.tsv", "key\ttext\tnote\nShop.BUY\tBuy\tshort\n");
    folder().write("table/clubs.tsv", "key\ttext\nClub.JOIN\tJoin\n");
    const Value rows = read("id\tkey\ttext\n7\tDAYS\tdays\n");
    EXPECT_EQ(engine::json::encode(rows["7"]), R"({"id":7,"key":"DAYS","text":"days","note":""})");
    // Players' rows may hold such an id, so it must never change.
    EXPECT_EQ(rows["1397716988"]["text"].text(), "Buy");
    EXPECT_EQ(rows.map().size(), 3u);
    EXPECT_EQ(mistake("id\tkey\n7\tShop.BUY\n"),
              "table/shop.tsv, line 2: the name \"Shop.BUY\" is taken by table.tsv, line 2");
    std::filesystem::remove_all(folder().path("table"));
}

TEST(TableFileTest, JoinsTheLanguagesOfAColumn) {
    const Value rows = read("id\tname\tname.de\tname.es\n1\tOne\\nmore\t\tUno\n2\tTwo\n");
    EXPECT_EQ(engine::json::encode(rows["2"]), R"({"id":2,"name":"Two"})");
    EXPECT_EQ(rows["1"]["name"].text(), R"({"en":"One\nmore","es":"Uno"})");
}
