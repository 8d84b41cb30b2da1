#include "gameserver/rules/TableFile.h"
#include "engine/device/Folder.h"
#include "engine/value/Json.h"

#include <gtest/gtest.h>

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
    return TableFile(folder(), "ws://here").read("table.tsv");
}

std::string mistake(std::string_view text) {
    try {
        read(text);
        return "none";
    } catch (const std::runtime_error &error) {
        const std::string what = error.what();
        return what.substr(what.find(", line") + 2);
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
    EXPECT_EQ(mistake("id\tcost\n1\tneeds 5 gmes\n"), "line 2: no item is called \"gmes\"");
    EXPECT_EQ(mistake("id\n1\n1\n"), "line 3: the id 1 is taken");
    EXPECT_EQ(mistake("id\n1\t2\n"), "line 2: more cells than columns");
}
